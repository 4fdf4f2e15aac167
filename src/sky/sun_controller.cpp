/*
 * Runs a clock from 0 to 1 for each day and derives the sun's angle, the light, the fog and the
 * clouds from it. In each frame UpdateSun applies the current time before the clock advances.
 * LightFactor turns the time into a brightness that the clouds, fog, sunlight and ambient light
 * share. The survival variant first moves the times of dawn and dusk, then runs the same update.
 * The clock is stored when the game is saved and read back when gameplay starts.
 */
#include "sky/sun_controller.h"

#include "engine/core/clock.h"
#include "engine/graphics/renderer.h"
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "ports/player_port.h"
#include "ports/survival.h"
#include "sky/skybox_controller.h"

REGISTER_COMPONENT(SunController)
REGISTER_COMPONENT(SunControllerProgressiveSurvival)

using Common::Managers::GameCallbacksManager;
using Common::Managers::Manager;
using engine::Clamp01;
using engine::Color;
using engine::vec3;

namespace {
constexpr const char* TimeKey = "sun.currentTime";
// The clouds are a row of `CloudTiles` equally long tiles. This is the length of one, in units.
constexpr float CloudTileLength = 215;
constexpr int CloudTiles = 4;

const Color DuskSun{1, 0.56f, 0.3f, 1}, DuskAmbient{0.82f, 0.7f, 0.74f, 1};
}  // namespace

void SunController::OnCreated() {
  Owner().GetOrAdd<SkyboxController>();
  // The SkyboxController puts its sky into this same Air.
  air_ = Owner().GetOrAdd<engine::Air>();
}

void SunController::OnStart() {
  if ((sun_ = Owner().Get<engine::Light>())) {
    // The light's own colour and intensity are kept, because later updates overwrite them and must
    // start from the originals.
    sunColor_ = sun_->color;
    sunInitialIntensity_ = sun_->intensity;
  }
  if (cloudsParent && disableClouds) cloudsParent->SetActive(false);
  if (overrideAmbientLight) air_->ambient = ambientLightColor;
  if (Manager::Contains<GameCallbacksManager>())
    Manager::Get<GameCallbacksManager>().RegisterListener(*this);
}

void SunController::OnFrame() {
  UpdateSun();
  // With the defaults, a game second adds 1/120, so noon comes 12 seconds after a start at 0.4.
  time_ += engine::Clock::Delta() / secondsInFullDay * timeMultiplier;
  if (time_ >= 1) time_ = 0;
}

SunController* SunController::Current() {
  const engine::Object* sun = engine::FindTagged("Sun");
  return sun ? sun->Get<SunController>() : nullptr;
}

bool SunController::IsNightNow() {
  const SunController* sun = Current();
  return sun && sun->IsNight();
}

GlobalSettings::TimeOfDay SunController::GetTimeOfDay() const {
  // Dawn still counts as night here, since IsNight lasts until `dayStartTime`, although
  // LightFactor is already rising.
  if (IsNight()) return GlobalSettings::TimeOfDay::NIGHT;
  // The day's quarters after the first map to 0, 1 and 2: 0.3 gives 0, 0.5 gives 1 and 0.8 gives
  // 2. The maximum keeps a time before 0.25 from giving -1.
  return static_cast<GlobalSettings::TimeOfDay>(std::max(static_cast<int>(time_ * 4) - 1, 0));
}

float SunController::LightFactor() const {
  if (time_ <= dayComingTime || time_ > nightStartTime) return 0;
  if (time_ <= dayStartTime)
    return Clamp01((time_ - dayComingTime) / (dayStartTime - dayComingTime));
  if (time_ < nightComingTime) return 1;
  // Dusk: 0.829 is a quarter of the way from 0.8 to 0.916, which leaves 0.75.
  return Clamp01(1 - (time_ - nightComingTime) / (nightStartTime - nightComingTime));
}

void SunController::UpdateSun() {
  // A time of 0.25 gives a pitch of 0, with the light level at the horizon; 0.5 gives 90, straight
  // down.
  if (!disableMovingSun) Owner().SetLocalAngles({time_ * 360 - 90, 170, 0});
  float factor = LightFactor();
  if (!disableClouds && cloudsParent) {
    for (engine::Object* cloud : cloudsParent->Children())
      if (auto* look = cloud->Get<engine::Renderer>())
        for (const auto& material : look->materials)
          material->SetFloat("_LigtherAmount", 2 * factor);
    MoveClouds();
  }
  // ColorLight is skipped too, so the ambient light isn't updated after OnStart either.
  if (disableFog) return;
  air_->fogColor = Lerp(fogNightColor, fogDayColor, factor);
  if (sun_) sun_->intensity = factor * sunInitialIntensity_;
  ColorLight(factor);
}

void SunController::ColorLight(float factor) {
  // The sine of the sun's elevation: 1 overhead, 0 at the horizon, negative below. The dusk tint
  // is full at 0 and gone from 0.5, which is 30 degrees.
  float height = -Owner().Forward().y;
  float dusk = Clamp01(1 - std::abs(height) / 0.5f);
  if (sun_) {
    // The sunlight fades out at the horizon, as a sun below the ground would light things from
    // below.
    float above = Clamp01(height * 8 + 0.4f);
    // `above` is 0 at a height of -0.05 and reaches 1 at 0.075.
    sun_->color = Lerp(sunColor_, DuskSun, dusk) * Color{above, above, above, 1};
  }
  if (overrideAmbientLight)
    air_->ambient = Lerp(nightAmbientColor, Lerp(ambientLightColor, DuskAmbient, dusk), factor);
}

void SunController::MoveClouds() {
  engine::Object* follower = cloudsParent->Parent();
  const engine::Object* player = Dunmarl::PlayerPort::get().Body();
  if (!player || !follower) return;
  vec3 position = player->Position();
  // The height stays 0, so the clouds don't rise or sink with the player.
  follower->SetPosition({position.x, 0, position.z});
  follower->SetRotation(engine::NoTurn);

  vec3 drifted = cloudsParent->LocalPosition();
  float before = drifted.x;
  drifted.x += cloudsMovingSpeed * 60 * engine::Clock::Delta();
  cloudsParent->SetLocalPosition(drifted);
  if (cloudsParent->ChildCount() == 0 ||
      std::floor(drifted.x / CloudTileLength) == std::floor(before / CloudTileLength))
    return;
  // The row has drifted into the next tile length, as from 214 to 216. The first tile goes back by
  // the whole row, 860 units, and becomes the last sibling, so that the next crossing moves the
  // next tile.
  engine::Object& first = cloudsParent->Child(0);
  first.SetLocalPosition(first.LocalPosition() - vec3(CloudTiles * CloudTileLength, 0, 0));
  first.SetAsLastSibling();
}

void SunController::OnGameSavedFrequent() {
  engine::Store::Set(TimeKey, time_);
  GlobalSettings::SetTimeOfDay(GetTimeOfDay());
}

void SunController::OnGameplayStarted() {
  time_ = engine::Store::GetFloat(TimeKey, gameStartTimeOfDay);
}

void SunControllerProgressiveSurvival::OnCreated() {
  SunController::OnCreated();
  // UpdateSun overwrites the four public times, so it needs these copies to work from; otherwise
  // the shifts would add up frame by frame.
  initialDayStartTime_ = dayStartTime;
  initialDayComingTime_ = dayComingTime;
  initialNightStartTime_ = nightStartTime;
  initialNightComingTime_ = nightComingTime;
}

void SunControllerProgressiveSurvival::UpdateSun() {
  // Dawn comes later each day. The change is made at noon, because a change at dawn would turn the
  // morning into night again.
  const float sinceNoon = Survival::get().survivedTime() + gameStartTimeOfDay - 0.5f;
  // Counts the noons passed: 2.2 days survived from a start at 0.4 give 2.1, so 2 days. Before the
  // first noon the value is negative and gives 0.
  int days = std::clamp(static_cast<int>(sinceNoon), 0, daysToMaxProgression);
  // Half of the loss goes to each end of the day: after 2 days `shorter` is 0.05, which moves
  // `dayStartTime` from 0.25 to 0.3 and `nightStartTime` from 0.916 to 0.866.
  float shorter = shortenTheDayAmountPerDay * static_cast<float>(days) * 0.5f;
  auto normalized = [](float time) { return time - std::floor(time); };
  dayStartTime = normalized(initialDayStartTime_ + shorter);
  dayComingTime = normalized(initialDayComingTime_ + shorter);
  nightStartTime = normalized(initialNightStartTime_ - shorter);
  nightComingTime = normalized(initialNightComingTime_ - shorter);
  // Comes last, as the light of this frame depends on the new times.
  SunController::UpdateSun();
}

namespace {
const engine::Command daytime("daytime", "the world's clock, 0..1; or TIME: sets it, 0.5 is noon",
                              [](const engine::Words& words) -> std::string {
                                // Searches by type, so unlike Current it doesn't need the "Sun"
                                // tag.
                                auto* sun = engine::FindFirst<SunController>();
                                if (!sun) return "none";
                                if (!words.Count()) return std::to_string(sun->currentTimeOfDay());
                                sun->SetCurrentTimeOfDay(words.Number(0));
                                return "";
                              });
}  // namespace
