#include "minigames/fishing/player_fishing_controller.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "framework/audio/sound.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(PlayerFishingController)

using engine::Object, engine::vec3, engine::Clock::Delta;

namespace {
// Seconds: the rod swings back and forth, the float flies, and a catch comes into the hand
constexpr float Swing = 0.45f, Flight = 0.55f, Landing = 0.6f;
constexpr vec3 Grip{0.34f, -0.36f, 0.6f}, InHand{0, 0, 1.25f};  // before the eyes
constexpr float Larger = 1.6f;  // in the water than in the hand, to be seen from the shore
constexpr float LowestView = 8, HighestView = 24;  // degrees that he looks down

void Sound(const char* name, const Object* place) {
  constexpr float Reach = 40;
  Common::Managers::Audio::Sound::InTheWorld(
      engine::Load<engine::Sound>(engine::Join("Audio/", name)), Reach)
      .Play(place);
}
float Softly(float now, float wish, float speed) {
  return now + (wish - now) * (1 - std::exp(-speed * Delta()));
}
/// An arm in the player's own clothes.
void Dress(const Object& arm) {
  const PlayerGraphic* body = Player::Figure();
  auto *sleeve = arm.Get<engine::Model>(),
       *own = body && body->rightArm ? body->rightArm->Get<engine::Model>() : nullptr;
  if (sleeve && own) sleeve->materials = own->materials;
}
}  // namespace

FishingManager& PlayerFishingController::game() const {
  return Common::Managers::Manager::Get<FishingManager>();
}

void PlayerFishingController::StartFishing(vec3 water, engine::Camera& view) {
  water_ = water;
  view_ = view;
  const Player* player = Player::get();
  if (auto* camera = player->Owner().GetInChildren<Camera3rdPerson>())
    eyes_ = Common::Claim(camera->needsFirst);
  if (auto* look = player->Owner().GetInChildren<GameUI::MouseLookController>())
    look_ = Common::Claim(look->resting);
  if (auto* boat = VehicleController::Driven()) wheel_ = Common::Claim(boat->handsOffWheel);
  castDistance_ = glm::distance(player->Feet(), water);
  hands->SetParent(&view.Owner(), engine::Placement::KeepLocal);
  for (const char* arm : {"rod/arm", "catch/left", "catch/right"}) Dress(*hands->Find(arm));
  SetRodRenderer();
}

bool PlayerFishingController::IsNearWater() const {
  constexpr float SpareLine = 8;  // units
  const Player* player = Player::get();
  return view_ && player && glm::distance(player->Feet(), water_) < castDistance_ + SpareLine;
}

void PlayerFishingController::OnDestroyed() {
  engine::Destroy(hands);
  engine::Destroy(hooked);
}

void PlayerFishingController::SetRodRenderer() {
  rod_ = game().rod();
  for (std::size_t i = 0; i < rods.size(); ++i) rods[i]->SetActive(int(i) + 1 == int(rod_));
  Object* part = rods[std::size_t(rod_) - 1];
  crank_ = part->Find("crank");
  parts_.clear();
  while ((part = part->Find("part"))) {
    parts_.emplace_back(*part);
    tip_ = part->Find("tip");
  }
}

vec3 PlayerFishingController::Tip() const { return tip_ ? tip_->Position() : hands->Position(); }

void PlayerFishingController::Splash(vec3 place, int drops) const {
  splash->Owner().SetPosition(place);
  splash->Emit(drops);
  rings->Owner().SetPosition(place + engine::Up * 0.02f);
  rings->Emit(1);
}

// What happens

void PlayerFishingController::OnFrame() {
  if (!view_) return;
  since_ += Delta();
  if (status_ != game().status()) StatusChanged();
  LookAt(water_);
}

void PlayerFishingController::StatusChanged() {
  const int before = std::exchange(status_, game().status());
  since_ = 0;
  bites_ = lands_ = false;
  jump_ = -1;
  const auto& caught = game().fishConfigOnHook();
  reel->Stop();
  switch (status_) {
    case FishingManager::WAIT:
      hooked->SetActive(false);
      hooked->SetParent(&Owner());
      Sound("fishing_throw", hands);
      break;
    case FishingManager::FIGHT:
      hooked->Get<engine::Model>()->mesh = caught.fish->Model();
      hooked->SetActive(true);
      hooked->SetPosition(swimsTo_ = water_);
      Splash(floating->Position(), 24);
      Sound("water_splash", floating);
      reel->Play();
      nextSplash_ = 0.5f;
      break;
    case FishingManager::SUCCESS:
      from_ = hooked->Position();
      Splash(from_, caught.fish->IsTrash() ? 14 : 12 * caught.fish->rarity);
      Sound("water_splash", floating);
      break;
    default:
      if (before == FishingManager::FIGHT) {  // it is gone
        Splash(floating->Position(), 30);
        Sound("water_splash", floating);
      }
      hooked->SetActive(false);
  }
}

void PlayerFishingController::LookAt(vec3 place) const {
  constexpr float Speed = 5;
  const Player* player = Player::get();
  auto* look = player ? player->Owner().GetInChildren<GameUI::MouseLookController>() : nullptr;
  if (!look) return;
  const vec3 way = place - look->Owner().Position(), ahead = look->Owner().Forward();
  auto yaw = [](vec3 to) { return glm::degrees(std::atan2(to.x, to.z)); };
  auto height = [](vec3 to) {
    return glm::degrees(std::atan2(to.y, glm::length(engine::vec2(to.x, to.z))));
  };
  const float aside = std::remainder(yaw(way) - yaw(ahead), 360.0f);
  const float up = std::clamp(height(way), -HighestView, -LowestView) - height(ahead);
  look->Turn(engine::vec2(aside, up) * (1 - std::exp(-Speed * Delta())));
}

void PlayerFishingController::OnLateFrame() {
  if (!view_) return;
  if (rod_ != game().rod()) SetRodRenderer();
  MoveFloat();
  if (status_ == FishingManager::FIGHT) Fight();
  MoveRod();
  if (status_ == FishingManager::SUCCESS) ShowCatch();
  hands->Find("catch")->SetActive(status_ == FishingManager::SUCCESS && since_ > Landing);
  DrawLine();
  // Who fights sees nothing else.
  constexpr float Narrower[] = {0, -8, -18, 0};  // degrees, by the status
  zoom_ = Softly(zoom_, Narrower[status_], 3);
  lens_.Widen(*view_, zoom_);
}

void PlayerFishingController::MoveRod() {
  constexpr float Raised = -34, Inwards = -7;  // degrees: up, and to the middle of the view
  float pitch = Raised, wish = 0.04f;
  side_ = Softly(side_, 0, 4);
  if (status_ == FishingManager::WAIT) {
    if (since_ < Swing) {  // back over the shoulder, and forward
      const float part = since_ / Swing;
      pitch += part < 0.55f ? -58 * part / 0.55f : -58 + 92 * (part - 0.55f) / 0.45f;
      wish = part < 0.55f ? 0 : -0.25f;
    } else {
      pitch += 34 * std::exp(-6 * (since_ - Swing));
    }
    if (game().fishOnHook()) wish = 0.2f + 0.1f * std::sin(since_ * 16);
  } else if (const BarFight* fight = game().fight()) {
    const float weight = 0.55f + 0.1f * float(game().fishConfigOnHook().fish->rarity);
    wish = (pulls ? 1 : 0.6f) * weight + 0.05f * std::sin(since_ * 21);
    pitch -= pulls ? 9 : 0;
    side_ = Softly(side_, fight->Mark() * 2 - 1, 8);
    if (crank_ && pulls)
      crank_->SetLocalRotation(crank_->LocalRotation() * engine::FromEuler({700 * Delta(), 0, 0}));
    reel->volume = pulls ? 0.5f : 0.15f;
    reel->pitch = pulls ? 1.15f : 0.7f;
  } else if (status_ == FishingManager::SUCCESS) {
    pitch += 25 * std::min(since_ * 2, 1.0f);  // out of the way
  }
  bend_ = Softly(bend_, wish, 14);
  constexpr float Bent = 78;  // degrees in all
  for (const auto& part : parts_) part->SetLocalAngles({bend_ * Bent / 3, side_ * 14 * bend_, 0});
  const float lowered = status_ == FishingManager::SUCCESS ? std::min(since_ * 2, 1.0f) : 0;
  hands->Find("rod")->SetLocalPosition(Grip + vec3(0.16f, -0.3f, 0) * lowered);
  hands->Find("rod")->SetLocalAngles({pitch, Inwards + side_ * 8, 0});
}

void PlayerFishingController::MoveFloat() {
  Object& object = *floating;
  object.SetActive(status_ != FishingManager::SUCCESS &&
                   (status_ != FishingManager::WAIT || since_ > Swing));
  const float bobs = 0.035f * std::sin(float(std::fmod(engine::Clock::Time(), 1000)) * 2.1f);
  vec3 place = water_ + engine::Up * bobs;
  float tilt = 8 * std::sin(since_ * 1.7f);
  if (status_ == FishingManager::WAIT) {
    const float flown = (since_ - Swing) / Flight;
    if (flown < 1) {
      constexpr float Arc = 1.6f;
      place = glm::mix(Tip(), water_, std::max(flown, 0.0f)) +
              engine::Up * (Arc * 4 * flown * (1 - flown));
    } else if (!std::exchange(lands_, true)) {
      Splash(water_, 10);
      Sound("float_plop", &object);
    }
    if (game().fishOnHook()) {
      if (!std::exchange(bites_, true)) nextSplash_ = 0;
      nextSplash_ -= Delta();
      if (nextSplash_ <= 0) {
        nextSplash_ = 0.7f;
        Splash(water_, 8);
        Sound("fish_bite", &object);
      }
      // It dips, and comes up again.
      place.y -= 0.26f * std::max(0.0f, std::sin(nextSplash_ / 0.7f * 3.14159f));
      tilt = 30 * std::sin(nextSplash_ * 18);
    }
  }
  if (status_ == FishingManager::IDLE) place = Tip() - engine::Up * 0.5f;
  if (status_ != FishingManager::FIGHT) object.SetPosition(place);
  object.SetAngles({tilt, 0, tilt / 2});
}

/// It comes closer the more he wins, and darts to the sides as the mark does.
void PlayerFishingController::Fight() {
  const BarFight* fight = game().fight();
  if (!fight) return;
  constexpr float Nearest = 0.35f;            // part of the way
  constexpr float Wide = 1.5f, Deep = 0.12f;  // units
  constexpr float InAir = 1;                  // seconds of a jump
  const Fish& fish = *game().fishConfigOnHook().fish;
  const vec3 eyes = view_->Owner().Position(), way = (water_ - eyes) * vec3(1, 0, 1);
  const vec3 aside = engine::Normalized(glm::cross(engine::Up, way));
  const float far = 1 - (1 - Nearest) * std::max(fight->Progress() - 50, 0.0f) / 50;
  const float length = std::max(glm::length(way) * far, 2.4f);
  const vec3 wish = vec3(eyes.x, water_.y, eyes.z) + engine::Normalized(way) * length +
                    aside * ((fight->Mark() * 2 - 1) * Wide);
  using namespace Dunmarl::Standing;
  if (At(wish - engine::Up * 0.5f) == Matter::Water) swimsTo_ = wish;  // else it is at the shore
  const vec3 before = hooked->Position(), place = swimsTo_;
  // It wants away from him.
  const vec3 swims =
      engine::Normalized((place - before) * vec3(1, 0, 1)) + engine::Normalized(way) * 0.7f;
  float height = -Deep, pitch = 0;
  // The great ones show themselves at once.
  const bool shows = fish.rarity >= Fish::Epic && since_ > 0.8f && since_ - Delta() <= 0.8f;
  if (jump_ < 0 && since_ > 0.8f &&
      (shows || engine::Random::Value() < fish.jumps / 60 * Delta())) {
    jump_ = 0;
    Splash(place, 14 * fish.rarity);
    Sound("water_splash", hooked);
  }
  if (jump_ >= 0) {
    jump_ += Delta();
    const float part = jump_ / InAir;
    height += 4 * part * (1 - part) * (0.5f + 0.25f * float(fish.rarity));
    pitch = -60 + 120 * part;
    if (part >= 1) {
      jump_ = -1;
      Splash(place, 18 * fish.rarity);
      Sound("water_splash", hooked);
    }
  }
  nextSplash_ -= Delta();
  if (nextSplash_ <= 0) {
    nextSplash_ = engine::Random::Range(0.25f, 0.6f);
    Splash(place, 3 * fish.rarity);
  }
  const float wriggles = fish.IsTrash() ? 0 : 22 * std::sin(since_ * (15 - fish.length * 6));
  hooked->SetRotation(glm::slerp(
      hooked->Rotation(), engine::LookRotation(swims) * engine::FromEuler({pitch, wriggles, 0}),
      1 - std::exp(-9 * Delta())));
  hooked->SetLocalScale(vec3(fish.length * Larger));
  hooked->SetPosition(place + engine::Up * height);
  floating->SetPosition(place + engine::Up * (pulls ? 0.04f : -0.04f) -
                        engine::Normalized(way) * 0.3f);
}

/// Out of the water in a bow, and large before his eyes.
void PlayerFishingController::ShowCatch() {
  const auto& caught = game().fishConfigOnHook();
  Object& eyes = view_->Owner();
  const float part = std::min(since_ / Landing, 1.0f);
  const vec3 hand = eyes.ToWorld(InHand);
  const float bow = 4 * part * (1 - part) * 0.8f;
  hooked->SetLocalScale(vec3(caught.fish->length * glm::mix(Larger, 1.0f, part)));
  hooked->SetPosition(glm::mix(from_, hand, part * part * (3 - 2 * part)) + engine::Up * bow);
  const float sways = 12 * std::sin(since_ * 1.4f);
  const float wriggles =
      caught.fish->IsTrash() ? 0 : 16 * std::exp(-since_ * 0.8f) * std::sin(since_ * 17);
  const engine::quat shown = eyes.Rotation() * engine::FromEuler({0, sways + wriggles, 0}) *
                             engine::FromEuler(caught.fish->pose);
  hooked->SetRotation(glm::slerp(hooked->Rotation(), shown, part));
  if (part >= 1 && !std::exchange(lands_, true)) {
    glitter->Owner().SetPosition(hand);
    glitter->Emit(caught.isNew ? 50 : 12);
    Sound(caught.isNew ? "fish_new" : "fish_caught", hands);
  }
}

void PlayerFishingController::DrawLine() {
  constexpr int Parts = 14;
  const bool inHand = status_ == FishingManager::SUCCESS;
  const vec3 from = Tip();
  const vec3 to =
      inHand ? hooked->Position() + engine::Up * 0.2f : floating->Position() + engine::Up * 0.2f;
  const bool thrown = floating->ActiveSelf() || inHand;
  // Loose it hangs down; who pulls draws it tight.
  const float sag = status_ == FishingManager::FIGHT ? 0.01f : 0.045f;
  line->points.clear();
  if (inHand && since_ > Landing) return;
  for (int i = 0; thrown && i <= Parts; ++i) {
    const float part = float(i) / Parts;
    line->points.push_back(glm::mix(from, to, part) -
                           engine::Up * (sag * glm::distance(from, to) * 4 * part * (1 - part)));
  }
}
