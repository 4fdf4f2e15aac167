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
// In seconds: how long the rod swings (`Swing`), how long the float then flies to the water
// (`Flight`), and how long a catch moves from the water into the hand (`Landing`).
constexpr float Swing = 0.45f, Flight = 0.55f, Landing = 0.6f;
// Positions relative to the camera: `Grip` is that of the rod, and `InHand` that of a catch which
// the player holds up.
constexpr vec3 Grip{0.34f, -0.36f, 0.6f}, InHand{0, 0, 1.25f};
constexpr float ScaleInWater = 1.6f;  // enlarges swimming fish, so that they can be seen from afar
// While the player fishes, the camera looks down by an angle between these two, in degrees.
constexpr float MinDownAngle = 8, MaxDownAngle = 24;

void Sound(const char* name, const Object* source) {
  // The sound can be heard up to this many units away.
  constexpr float Range = 40;
  Common::Managers::Audio::Sound::InTheWorld(
      engine::Load<engine::Sound>(engine::Join("Audio/", name)), Range)
      .Play(source);
}
float SmoothTowards(float now, float target, float speed) {
  return now + (target - now) * (1 - std::exp(-speed * Delta()));
}
/// Gives the arm the same sleeve as the player's figure.
void CopySleeve(const Object& arm) {
  const PlayerGraphic* body = Player::Figure();
  auto *sleeve = arm.Get<engine::Model>(),
       *original = body && body->rightArm ? body->rightArm->Get<engine::Model>() : nullptr;
  if (sleeve && original) sleeve->materials = original->materials;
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
  for (const char* arm : {"rod/arm", "catch/left", "catch/right"}) CopySleeve(*hands->Find(arm));
  SetRodRenderer();
}

bool PlayerFishingController::IsNearWater() const {
  // After the cast, the player can move this many units farther away from the float before fishing
  // ends.
  constexpr float SpareLine = 8;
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
  Object* segment = rods[std::size_t(rod_) - 1];
  crank_ = segment->Find("crank");
  segments_.clear();
  while ((segment = segment->Find("part"))) {
    segments_.emplace_back(*segment);
    tip_ = segment->Find("tip");
  }
}

vec3 PlayerFishingController::Tip() const { return tip_ ? tip_->Position() : hands->Position(); }

void PlayerFishingController::Splash(vec3 position, int drops) const {
  splash->Owner().SetPosition(position);
  splash->Emit(drops);
  rings->Owner().SetPosition(position + engine::Up * 0.02f);
  rings->Emit(1);
}

// Reactions to the game's status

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
      if (before == FishingManager::FIGHT) {  // the fish has escaped
        Splash(floating->Position(), 30);
        Sound("water_splash", floating);
      }
      hooked->SetActive(false);
  }
}

void PlayerFishingController::LookAt(vec3 target) const {
  // The camera turns to the target faster if this is higher.
  constexpr float Speed = 5;
  const Player* player = Player::get();
  auto* look = player ? player->Owner().GetInChildren<GameUI::MouseLookController>() : nullptr;
  if (!look) return;
  const vec3 direction = target - look->Owner().Position(), forward = look->Owner().Forward();
  auto yaw = [](vec3 to) { return glm::degrees(std::atan2(to.x, to.z)); };
  auto height = [](vec3 to) {
    return glm::degrees(std::atan2(to.y, glm::length(engine::vec2(to.x, to.z))));
  };
  const float yawOffset = std::remainder(yaw(direction) - yaw(forward), 360.0f);
  const float pitchOffset =
      std::clamp(height(direction), -MaxDownAngle, -MinDownAngle) - height(forward);
  look->Turn(engine::vec2(yawOffset, pitchOffset) * (1 - std::exp(-Speed * Delta())));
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
  // The field of view narrows while the player waits for a bite, and more during the fight.
  constexpr float ZoomByStatus[] = {0, -8, -18, 0};  // degrees, added to the field of view
  zoom_ = SmoothTowards(zoom_, ZoomByStatus[status_], 3);
  lens_.Widen(*view_, zoom_);
}

void PlayerFishingController::MoveRod() {
  // The angles of the resting rod in degrees: how far it is tilted up, and how far it is turned
  // towards the middle of the view.
  constexpr float Raised = -34, Inwards = -7;
  float pitch = Raised, bend = 0.04f;
  side_ = SmoothTowards(side_, 0, 4);
  if (status_ == FishingManager::WAIT) {
    if (since_ < Swing) {  // the rod swings back over the shoulder, and forward
      const float swung = since_ / Swing;
      pitch += swung < 0.55f ? -58 * swung / 0.55f : -58 + 92 * (swung - 0.55f) / 0.45f;
      bend = swung < 0.55f ? 0 : -0.25f;
    } else {
      pitch += 34 * std::exp(-6 * (since_ - Swing));
    }
    if (game().fishOnHook()) bend = 0.2f + 0.1f * std::sin(since_ * 16);
  } else if (const BarFight* fight = game().fight()) {
    const float weight = 0.55f + 0.1f * float(game().fishConfigOnHook().fish->rarity);
    bend = (pulls ? 1 : 0.6f) * weight + 0.05f * std::sin(since_ * 21);
    pitch -= pulls ? 9 : 0;
    side_ = SmoothTowards(side_, fight->Mark() * 2 - 1, 8);
    if (crank_ && pulls)
      crank_->SetLocalRotation(crank_->LocalRotation() * engine::FromEuler({700 * Delta(), 0, 0}));
    reel->volume = pulls ? 0.5f : 0.15f;
    reel->pitch = pulls ? 1.15f : 0.7f;
  } else if (status_ == FishingManager::SUCCESS) {
    pitch += 25 * std::min(since_ * 2, 1.0f);  // lowers the rod, so that the catch is visible
  }
  bend_ = SmoothTowards(bend_, bend, 14);
  // The rod is bent by this many degrees when `bend_` is 1. Its three segments share the angle.
  constexpr float MaxBend = 78;
  for (const auto& segment : segments_)
    segment->SetLocalAngles({bend_ * MaxBend / 3, side_ * 14 * bend_, 0});
  const float lowered = status_ == FishingManager::SUCCESS ? std::min(since_ * 2, 1.0f) : 0;
  hands->Find("rod")->SetLocalPosition(Grip + vec3(0.16f, -0.3f, 0) * lowered);
  hands->Find("rod")->SetLocalAngles({pitch, Inwards + side_ * 8, 0});
}

void PlayerFishingController::MoveFloat() {
  Object& object = *floating;
  object.SetActive(status_ != FishingManager::SUCCESS &&
                   (status_ != FishingManager::WAIT || since_ > Swing));
  const float wave = 0.035f * std::sin(float(std::fmod(engine::Clock::Time(), 1000)) * 2.1f);
  vec3 position = water_ + engine::Up * wave;
  float tilt = 8 * std::sin(since_ * 1.7f);
  if (status_ == FishingManager::WAIT) {
    const float flown = (since_ - Swing) / Flight;
    if (flown < 1) {
      // The float flies to the water in an arc that is this many units high.
      constexpr float Arc = 1.6f;
      position = glm::mix(Tip(), water_, std::max(flown, 0.0f)) +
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
      // The float dips and comes up again with each bite.
      position.y -= 0.26f * std::max(0.0f, std::sin(nextSplash_ / 0.7f * 3.14159f));
      tilt = 30 * std::sin(nextSplash_ * 18);
    }
  }
  if (status_ == FishingManager::IDLE) position = Tip() - engine::Up * 0.5f;
  if (status_ != FishingManager::FIGHT) object.SetPosition(position);
  object.SetAngles({tilt, 0, tilt / 2});
}

/// Moves the hooked fish closer to the player as he wins the fight, and sideways as the mark moves
/// on the fight's track.
void PlayerFishingController::Fight() {
  const BarFight* fight = game().fight();
  if (!fight) return;
  // At the end of a won fight, the fish is this close to the player, as a fraction of the distance
  // to which the float was cast.
  constexpr float MinDistance = 0.35f;
  // The fish swims up to `SideRange` units to each side, and `SwimDepth` units below the surface.
  constexpr float SideRange = 1.5f, SwimDepth = 0.12f;
  // A jump of the fish out of the water takes this many seconds.
  constexpr float JumpTime = 1;
  const Fish& fish = *game().fishConfigOnHook().fish;
  const vec3 eyes = view_->Owner().Position(), toWater = (water_ - eyes) * vec3(1, 0, 1);
  const vec3 sideways = engine::Normalized(glm::cross(engine::Up, toWater));
  const float fraction = 1 - (1 - MinDistance) * std::max(fight->Progress() - 50, 0.0f) / 50;
  const float length = std::max(glm::length(toWater) * fraction, 2.4f);
  const vec3 target = vec3(eyes.x, water_.y, eyes.z) + engine::Normalized(toWater) * length +
                      sideways * ((fight->Mark() * 2 - 1) * SideRange);
  using namespace Dunmarl::Standing;
  if (At(target - engine::Up * 0.5f) == Matter::Water) swimsTo_ = target;
  const vec3 before = hooked->Position(), position = swimsTo_;
  // The fish always heads a little away from the player.
  const vec3 heading =
      engine::Normalized((position - before) * vec3(1, 0, 1)) + engine::Normalized(toWater) * 0.7f;
  float height = -SwimDepth, pitch = 0;
  // Epic and legendary fish always jump at the start of a fight.
  const bool shows = fish.rarity >= Fish::Epic && since_ > 0.8f && since_ - Delta() <= 0.8f;
  if (jump_ < 0 && since_ > 0.8f &&
      (shows || engine::Random::Value() < fish.jumps / 60 * Delta())) {
    jump_ = 0;
    Splash(position, 14 * fish.rarity);
    Sound("water_splash", hooked);
  }
  if (jump_ >= 0) {
    jump_ += Delta();
    const float jumped = jump_ / JumpTime;
    height += 4 * jumped * (1 - jumped) * (0.5f + 0.25f * float(fish.rarity));
    pitch = -60 + 120 * jumped;
    if (jumped >= 1) {
      jump_ = -1;
      Splash(position, 18 * fish.rarity);
      Sound("water_splash", hooked);
    }
  }
  nextSplash_ -= Delta();
  if (nextSplash_ <= 0) {
    nextSplash_ = engine::Random::Range(0.25f, 0.6f);
    Splash(position, 3 * fish.rarity);
  }
  const float wriggles = fish.IsTrash() ? 0 : 22 * std::sin(since_ * (15 - fish.length * 6));
  hooked->SetRotation(glm::slerp(
      hooked->Rotation(), engine::LookRotation(heading) * engine::FromEuler({pitch, wriggles, 0}),
      1 - std::exp(-9 * Delta())));
  hooked->SetLocalScale(vec3(fish.length * ScaleInWater));
  hooked->SetPosition(position + engine::Up * height);
  floating->SetPosition(position + engine::Up * (pulls ? 0.04f : -0.04f) -
                        engine::Normalized(toWater) * 0.3f);
}

/// Moves the caught fish in an arc from the water to a position in front of the camera.
void PlayerFishingController::ShowCatch() {
  const auto& caught = game().fishConfigOnHook();
  Object& eyes = view_->Owner();
  const float arrived = std::min(since_ / Landing, 1.0f);
  const vec3 hand = eyes.ToWorld(InHand);
  const float arc = 4 * arrived * (1 - arrived) * 0.8f;
  hooked->SetLocalScale(vec3(caught.fish->length * glm::mix(ScaleInWater, 1.0f, arrived)));
  hooked->SetPosition(glm::mix(from_, hand, arrived * arrived * (3 - 2 * arrived)) +
                      engine::Up * arc);
  const float sways = 12 * std::sin(since_ * 1.4f);
  const float wriggles =
      caught.fish->IsTrash() ? 0 : 16 * std::exp(-since_ * 0.8f) * std::sin(since_ * 17);
  const engine::quat pose = eyes.Rotation() * engine::FromEuler({0, sways + wriggles, 0}) *
                            engine::FromEuler(caught.fish->pose);
  hooked->SetRotation(glm::slerp(hooked->Rotation(), pose, arrived));
  if (arrived >= 1 && !std::exchange(lands_, true)) {
    glitter->Owner().SetPosition(hand);
    glitter->Emit(caught.isNew ? 50 : 12);
    Sound(caught.isNew ? "fish_new" : "fish_caught", hands);
  }
}

void PlayerFishingController::DrawLine() {
  constexpr int Segments = 14;
  const bool inHand = status_ == FishingManager::SUCCESS;
  const vec3 from = Tip();
  const vec3 to =
      inHand ? hooked->Position() + engine::Up * 0.2f : floating->Position() + engine::Up * 0.2f;
  const bool thrown = floating->ActiveSelf() || inHand;
  // The line sags, unless a fish pulls it tight.
  const float sag = status_ == FishingManager::FIGHT ? 0.01f : 0.045f;
  line->points.clear();
  if (inHand && since_ > Landing) return;
  for (int i = 0; thrown && i <= Segments; ++i) {
    const float fraction = float(i) / Segments;
    line->points.push_back(glm::mix(from, to, fraction) -
                           engine::Up *
                               (sag * glm::distance(from, to) * 4 * fraction * (1 - fraction)));
  }
}
