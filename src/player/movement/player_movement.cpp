#include "player/movement/player_movement.h"

#include "common/scene/motions.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/store/store.h"
#include "framework/audio/mixers_manager.h"
#include "framework/devtools/developer_mode.h"
#include "framework/stats/stats_manager.h"
#include "mobs/mountable.h"
#include "player/looks/player_graphic.h"
#include "player/movement/places.h"
#include "quests/quests.h"
#include "screens/play/gameplay_state.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(PlayerMovement)

using Common::Managers::Manager;
using engine::vec3;
namespace Store = engine::Store;

namespace {

constexpr float Gravity = 18;
constexpr const char* MovementDistanceTierKey = "MovementDistanceTierKey";
/// From the world's start; each is reported once ever.
constexpr std::array MovementDistanceTiers{10, 320, 1000};

/// Algae grow in water, and are no way out of it.
bool IsWater(const VoxelInfo& cell) {
  return cell && (cell.GetVoxel() == Engine::usefulIDs.waterBlockID ||
                  cell.GetVoxelType().isPlacingInWater);
}

/// Height of the surface above a cell with water.
float SurfaceAbove(VoxelInfo cell) {
  constexpr int Farthest = 8;  // cells up; from there on it is equally dark
  for (int i = 0; i < Farthest && IsWater(cell.Next(Direction::up)); ++i)
    cell = cell.Next(Direction::up);
  return cell.Position().y + 0.5f;
}

/// For developers in a hurry.
float FlyingFactor() {
  auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  return developer && developer->isDeveloper() ? Store::GetFloat("fastMovement", 1) : 1;
}

}  // namespace

States::GameplayState* PlayerMovement::PlayScreen() {
  using Common::Managers::StateMachineManager;
  if (!Manager::Contains<StateMachineManager>()) return nullptr;
  return dynamic_cast<States::GameplayState*>(Manager::Get<StateMachineManager>().currentState());
}

void PlayerMovement::OnCreated() {
  controller_ = Owner().Get<engine::CapsuleMover>();
  motor_ = Owner().Get<CapsuleMotor>();
  footstepsSource_ = Owner().Get<engine::SoundSource>();
  eyes_ = Owner().GetInChildren<engine::Camera>();
  if (eyes_) cameraTransform_ = eyes_->Owner().Parent();
  baseControllerHeight_ = controller_->height;
  currentMovementDistanceTier_ = std::max(0, Store::GetInt(MovementDistanceTierKey));
  lastPosition_ = Owner().Position();
  RefreshCameraPos();
}

void PlayerMovement::OnStart() {
  UpdateMode();
  UpdateMotor();
}

void PlayerMovement::SetMaxSpeed(float speed) {
  walkingMaxForwardSpeed = walkingMaxBackwardsSpeed = walkingMaxSidewaysSpeed = speed;
}

void PlayerMovement::EnableMovement(bool enable) {
  movementBlock_ = !enable;
  // Its steps would be heard on through a menu, while time stands still.
  if (!enable && footstepsSource_) footstepsSource_->SetEnabled(false);
}

bool PlayerMovement::PlayerIsMoving() const {
  return playerInputX != 0 || playerInputY != 0 || jumpPressed || fallPressed;
}

void PlayerMovement::OnFrame() {
  EaseSteps();
  if (GlobalSettings::mode() != GlobalSettings::MovingMode::WALKING || IsMounted()) return;
  if (auto* screen = PlayScreen()) {
    screen->EnableUnderwaterUI(underwater_);
    screen->EnableMoveModeChange(true, underwater_);
  }
}

void PlayerMovement::OnPhysicsStep() {
  if (movementBlock_) playerInputX = playerInputY = 0, jumpPressed = fallPressed = false;
  UpdateMode();
  UpdateUnderwater();
  UpdateMotor();
  PerformMovement(playerInputX, playerInputY);
  Walks(mode_ == Mode::WALKING && (playerInputX != 0 || playerInputY != 0));
  if (vec3 place = Owner().Position(); place.y < MAX_DEPTH)
    Owner().SetPosition(PlaceWithRoom({place.x, HEIGHT_TO_TELEPORT_IF_FALLING, place.z}));
  Report();
  Swim();
}

void PlayerMovement::UpdateMode() {
  if (IsMounted()) return;
  bool flies = GlobalSettings::mode() == GlobalSettings::MovingMode::FLYING;
  mode_ = flies ? Mode::FLYING : Mode::WALKING;
}

// Water

void PlayerMovement::AssignUnderwaterOverlay(engine::Image* overlay) {
  underwaterOverlay_ = overlay;
  SetVisibleWaterOverlay(depthSeen_ > 0);
}

void PlayerMovement::SetVisibleWaterOverlay(bool visible) {
  if (!underwaterOverlay_) return;
  underwaterOverlay_->color.a = visible ? WATER_OVERLAY_VISIBLE_ALFA : 0;
  underwaterOverlay_->Owner().SetActive(visible);
}

/// Under water one doesn't see far, and the sky darkens with the depth.
void PlayerMovement::ShowDepth(float depth) {
  const bool wasUnder = std::exchange(depthSeen_, depth) > 0;
  if (wasUnder != (depth > 0)) SetVisibleWaterOverlay(depth > 0);
  if (eyes_) eyes_->haze = {0.10f, 0.34f, 0.58f, engine::Clamp01(depth / 5)};
}

/// The camera may be above the water while the body swims below it, and the other way round.
void PlayerMovement::OnLateFrame() {
  if (!eyes_) return;
  const vec3 place = eyes_->Owner().Position();
  const VoxelInfo cell = Engine::PositionToVoxelInfo(place);
  ShowDepth(IsWater(cell) ? std::max(SurfaceAbove(cell) - place.y, 0.0f) : 0);
}

void PlayerMovement::OnDisabled() { ShowDepth(0); }

void PlayerMovement::UpdateUnderwater() {
  VoxelInfo cell = Engine::PositionToVoxelInfo(Owner().Position());
  VoxelInfo above = cell.Next(Direction::up);
  if (!above) return;
  underwater_ = IsWater(cell) || IsWater(above);
  if (underwater_) waterSurface_ = SurfaceAbove(IsWater(above) ? above : cell);
}

float PlayerMovement::eyesDepth() const {
  constexpr float Eyes = PLAYER_UNDERWATER_HEIGHT - 0.5f;  // above the body's middle
  return underwater_ ? waterSurface_ - Eyes - Owner().Position().y : 0;
}

/// Swims against land that it can climb onto.
bool PlayerMovement::AtShore() const {
  constexpr float Reach = 1.2f;  // of the eyes below the surface, and of the land above it
  if (!wasInWater_ || (playerInputX == 0 && playerInputY == 0) || !controller_->HitSide() ||
      eyesDepth() > Reach)
    return false;
  vec3 place = Owner().Position();
  return !Ray({place.x, waterSurface_ + Reach, place.z}, motor_->inputMoveDirection, 1);
}

/// Rising and sinking have inertia. Who rises comes to rest with the head above the water, and at a
/// shore climbs out.
void PlayerMovement::Swim() {
  constexpr float ClimbingSpeed = 4;
  const float height = Owner().Position().y;
  if (underwater_ && !wasInWater_) hVelocityY_.currentVelocity = motor_->velocity.y;
  const bool climbs = AtShore();
  wasInWater_ = underwater_ || climbs;
  if (!wasInWater_) return;
  if (!PlayerIsMoving()) PerformMovement(0, 0);
  float speed = hVelocityY_.GetOutput(motor_->inputJump ? 1 : fallPressed ? -1 : 0);
  if (mode_ != Mode::FLYING)  // who flies goes on into the air
    speed = std::min(speed, climbs ? ClimbingSpeed : 5 * (waterSurface_ - height));
  // The less of it is under water, the more it weighs.
  float weight = mode_ == Mode::MOUNTED ? 1 : Gravity * (1 - std::clamp(eyesDepth(), 0.0f, 1.0f));
  motor_->velocity.y = speed - weight * engine::Clock::PhysicsDelta();
}

// Walking and flying

void PlayerMovement::UpdateMotor() {
  CapsuleMotor& motor = *motor_;
  float along = 1, across = 1;
  if (Mountable* mount = currentlyMountedMountable_) {
    along = mount->speedMultiplier;
    across = mode_ == Mode::MOUNTED_VEHICLE ? along : std::max(along / 2, 1.0f);
  }
  motor.maxForwardSpeed = walkingMaxForwardSpeed * along;
  motor.maxSidewaysSpeed = walkingMaxSidewaysSpeed * across;
  motor.maxBackwardsSpeed = walkingMaxBackwardsSpeed * across;
  motor.followsAtOnce = false;
  motor.gravity = Gravity;
  motor.maxFallSpeed = 40;
  if (underwater_ && mode_ != Mode::MOUNTED_FLYING) {
    motor.gravity = 0;  // it swims
    motor.maxFallSpeed = mode_ == Mode::MOUNTED ? 1 : 6;
  } else if (isFlying()) {
    float factor = mode_ == Mode::FLYING ? FlyingFactor() : 1;
    if (mode_ == Mode::FLYING)
      motor.maxForwardSpeed = motor.maxSidewaysSpeed = motor.maxBackwardsSpeed = 6 * factor;
    motor.followsAtOnce = true;
    bool sinks = fallPressed && !motor.inputJump;
    motor.gravity = motor.maxFallSpeed = sinks ? 10 * factor : 0;
    if (!sinks) motor.velocity.y = motor.inputJump ? 4 * factor : 0;
  }
}

void PlayerMovement::PerformMovement(float horizontal, float vertical) {
  bool wants = horizontal != 0 || vertical != 0;
  if (underwater_) {
    if (!wasInWater_) {  // dives in at the speed it came with
      hVelocityX_.currentVelocity = horizontal * hVelocityX_.maxVelocity;
      hVelocityZ_.currentVelocity = vertical * hVelocityZ_.maxVelocity;
    }
    horizontal = hVelocityX_.GetOutput(horizontal) * engine::Clock::PhysicsDelta();
    vertical = hVelocityZ_.GetOutput(vertical) * engine::Clock::PhysicsDelta();
  }
  // A stick that is moved a little is slow, for fine steps.
  vec3 way(horizontal, 0, vertical);
  if (float size = glm::length(way); size > 1e-5f)
    way *= std::pow(std::min(size, 1.0f), 2.0f) / size;

  CapsuleMotor& motor = *motor_;
  Mountable* mount = currentlyMountedMountable_;
  const bool inVehicle = mount && mount->isVehicle;
  if (inVehicle) mount->Move(Owner(), way, vertical);
  motor.inputMoveDirection = inVehicle ? vec3(0) : Owner().Rotation() * way;
  if (mount && !inVehicle) mount->simulateMovement(glm::length(way) > 0.1f);

  const bool grounded = motor.IsGrounded(),
             onFoot = wants && grounded && !inVehicle && !underwater_;
  if (auto* sway = Anim::instance()) sway->idle = onFoot;
  if (footstepsSource_) {
    footstepsSource_->SetEnabled(onFoot);
    if (onFoot && !footstepsSource_->IsPlaying()) footstepsSource_->Play();
  }

  if (inVehicle) jumpPressed = false;
  motor.inputJump = jumpPressed || (wants && !inVehicle && (AtShore() || CheckForAutoJump()));
  motor.extraHeight = jumpPressed ? 0.5f : 0.1f;
  bool jumps = motor.inputJump && grounded;
  if (jumps && !std::exchange(jumps_, jumps)) Jumped();
  jumps_ = jumps;
}

void PlayerMovement::Jumped() const {
  using namespace Gameplay::Audio;
  if (!underwater_) MixersManager::Play(GameSound::JUMP);
  Quests::get().OnJump();
}

/// What the body would run into.
std::optional<engine::Physics::Hit> PlayerMovement::Ray(vec3 from, vec3 way, float length) const {
  using engine::Layer::Collectible, engine::Layer::Mask, engine::Layer::Nothing;
  return engine::Physics::Ray(
      from, way, length,
      {~(Mask(Collectible) | Mask(Nothing)), engine::Triggers::Ignored, &Owner()});
}

/// What stands in the way is one cell high, with room above it and above the head.
bool PlayerMovement::CheckForAutoJump() const {
  constexpr float SecondsToRise = 0.25f, Depth = 0.5f;
  vec3 way = engine::Normalized(motor_->inputMoveDirection);
  if (way == vec3(0)) return false;
  vec3 from = Owner().Position();
  if (currentlyMountedHeight_ != 0) from.y += 0.5f - currentlyMountedHeight_ / 2;
  // Who runs must jump earlier.
  float speed = glm::length(vec3(motor_->velocity.x, 0, motor_->velocity.z));
  auto step = Ray(from, way, std::max(1.0f, controller_->radius + speed * SecondsToRise));
  return step && !Ray(from, engine::Up, 2) &&
         !Ray(from + engine::Up, way, step->distance + Depth) &&
         !Ray(from + 2.0f * engine::Up, way, step->distance + Depth);
}

void PlayerMovement::Walks(bool walks) const {
  PlayerGraphic* body = PlayerGraphic::controlledPlayerInstance;
  if (auto* animator = body ? body->animator() : nullptr) animator->SetBool("walking", walks);
}

void PlayerMovement::RefreshCameraPos() {
  if (!cameraTransform_) return;
  float height = glm::mix(baseControllerHeight_, controller_->height,
                          std::clamp(mountCameraTranslationLerpValue, 0.0f, 1.0f));
  cameraTransform_->SetLocalPosition(engine::Up * (height * 0.5f - easedStep_) + cameraOffset);
}

/// Steps lift the body at once, and the eyes after it.
void PlayerMovement::EaseSteps() {
  constexpr float Rate = 14;
  if ((easedStep_ == 0 && motor_->stepped() == 0) || parked_) return;
  easedStep_ = (easedStep_ + motor_->stepped()) * std::exp(-Rate * engine::Clock::Delta());
  if (std::abs(easedStep_) < 1e-3f) easedStep_ = 0;
  RefreshCameraPos();
}

// For quests and statistics

void PlayerMovement::Report() {
  vec3 position = Owner().Position();
  if (!IsGrounded())
    positionYGrounded_ = std::max(positionYGrounded_.value_or(position.y), position.y);
  else if (auto from = std::exchange(positionYGrounded_, std::nullopt))
    Quests::get().OnFall(engine::RoundToInt(*from - position.y));

  constexpr float Farthest = 4;  // in one step; what is farther was no way
  if (float distance = glm::distance(std::exchange(lastPosition_, position), position);
      distance > 0 && distance < Farthest) {
    using enum Quests::Way;
    Quests::get().OnPlayerWalk(position, distance,
                               mode_ == Mode::MOUNTED_VEHICLE ? DRIVING
                               : IsMounted()                  ? RIDING
                               : underwater_                  ? SWIMMING
                               : mode_ == Mode::FLYING        ? FLYING
                                                              : WALKING);
    ReportMilestone();
  }
}

void PlayerMovement::ReportMilestone() {
  if (currentMovementDistanceTier_ >= MovementDistanceTiers.size() || !Engine::EngineInstance)
    return;
  int tier = MovementDistanceTiers[currentMovementDistanceTier_];
  vec3 way = Owner().Position() - Engine::EngineInstance->startPlayerPosition;
  if (way.x * way.x + way.z * way.z <= float(tier * tier)) return;
  if (Manager::Contains<Common::Managers::StatsManager>())
    Manager::Get<Common::Managers::StatsManager>().PlayerMovement(tier);
  Store::Set(MovementDistanceTierKey, int(++currentMovementDistanceTier_));
}

}  // namespace Dunmarl
