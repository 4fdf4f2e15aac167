#include "player/movement/player_movement.h"

#include "common/scene/motions.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/store/store.h"
#include "framework/audio/mixers_manager.h"
#include "framework/devtools/developer_mode.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/looks/player_graphic.h"
#include "player/movement/mountable.h"
#include "player/movement/player_controller.h"
#include "player/player.h"
#include "ports/quests.h"
#include "voxel/behaviours/cutscene_voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(PlayerMovement)

using Common::Managers::Manager;
using engine::vec3;
namespace Store = engine::Store;

namespace {

constexpr float Gravity = 18;
/// One cell in the time of a jump. On a steep slope a faster one would run into each step.
constexpr float ClimbingSpeed = 2.1f;

/// For developers in a hurry.
float FlyingFactor() {
  auto* developer = Common::Managers::DeveloperModeBehaviour::get();
  return developer && developer->isDeveloper() ? Store::GetFloat("fastMovement", 1) : 1;
}

}  // namespace

void PlayerMovement::OnCreated() {
  controller_ = Owner().Get<engine::CapsuleMover>();
  motor_ = Owner().Get<CapsuleMotor>();
  carried_ = Owner().Get<Carried>();
  playerController_ = Owner().Get<PlayerController>();
  footstepsSource_ = Owner().Get<engine::SoundSource>();
  cameraTransform_ = Owner().Find("Main Camera");
  view_ = Owner().GetInChildren<Camera3rdPerson>();
  riding_ = PlayerRiding(Owner());
  underwaterView_ = UnderwaterView(Owner().GetInChildren<engine::Camera>());
  RefreshCameraPos();
}

void PlayerMovement::OnStart() {
  UpdateMode();
  UpdateMotor();
}

void PlayerMovement::SetMaxSpeed(float speed) {
  walkingMaxForwardSpeed = walkingMaxBackwardsSpeed = walkingMaxSidewaysSpeed = speed;
}

/// They would be heard on through a menu, while time stands still, or in a vehicle.
void PlayerMovement::StopSteps() const {
  if (footstepsSource_) footstepsSource_->SetEnabled(false);
  if (auto* sway = Anim::instance()) sway->idle = false;
}

bool PlayerMovement::PlayerIsMoving() const {
  return playerInputX != 0 || playerInputY != 0 || jumpPressed || fallPressed;
}

void PlayerMovement::OnFrame() { EaseSteps(); }

void PlayerMovement::OnPhysicsStep() {
  if (movementBlock) playerInputX = playerInputY = 0, jumpPressed = fallPressed = false;
  if (!riding_.mount()) Unmount();  // in case the mount was destroyed
  UpdateMode();
  UpdateUnderwater();
  UpdateMotor();
  PerformMovement(playerInputX, playerInputY);
  Walks(mode_ == Mode::WALKING && (playerInputX != 0 || playerInputY != 0));
  if (vec3 place = Owner().Position(); place.y < MAX_DEPTH && !IsParked())
    Owner().SetPosition(PlaceWithRoom({place.x, HEIGHT_TO_TELEPORT_IF_FALLING, place.z}));
  Swim();
}

PlayerMovement::Mode PlayerMovement::mode() const {
  return playerController_ && playerController_->isInVehicle() ? Mode::MOUNTED_VEHICLE : mode_;
}

void PlayerMovement::UpdateMode() {
  if (RidesCreature()) return;
  bool flies = GlobalSettings::mode() == GlobalSettings::MovingMode::FLYING;
  mode_ = flies ? Mode::FLYING : Mode::WALKING;
}

// Water

void PlayerMovement::OnDisabled() {
  underwaterView_.Clear();
  StopSteps();
  Walks(false);
}

void PlayerMovement::UpdateUnderwater() {
  VoxelInfo cell = Engine::PositionToVoxelInfo(Owner().Position());
  VoxelInfo above = cell.Next(Direction::up);
  if (!above) return;
  auto surface = WaterSurfaceAbove(above);
  if (!surface) surface = WaterSurfaceAbove(cell);
  underwater_ = surface.has_value();
  waterSurface_ = surface.value_or(waterSurface_);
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
  constexpr float OutSpeed = 4;
  const float height = Owner().Position().y;
  if (Swims() && !wasInWater_) hVelocityY_.currentVelocity = motor_->velocity.y;
  const bool climbs = AtShore();
  wasInWater_ = Swims() || climbs;
  if (!wasInWater_) return;
  if (IsGrounded()) hVelocityY_.currentVelocity = std::max(hVelocityY_.currentVelocity, 0.0f);
  float speed = hVelocityY_.GetOutput(motor_->inputJump ? 1 : fallPressed ? -1 : 0);
  if (mode_ != Mode::FLYING)  // who flies goes on into the air
    speed = std::min(speed, climbs ? OutSpeed : 5 * (waterSurface_ - height));
  // The less of it is under water, the more it weighs.
  float weight = mode_ == Mode::MOUNTED ? 1 : Gravity * (1 - std::clamp(eyesDepth(), 0.0f, 1.0f));
  motor_->velocity.y = speed - weight * engine::Clock::PhysicsDelta();
}

// Walking and flying

void PlayerMovement::UpdateMotor() {
  CapsuleMotor& motor = *motor_;
  float along = 1, across = 1;
  if (Mountable* mount = riding_.mount()) {
    along = mount->speedMultiplier;
    across = std::max(along / 2, 1.0f);
  }
  motor.maxForwardSpeed = walkingMaxForwardSpeed * along;
  motor.maxSidewaysSpeed = walkingMaxSidewaysSpeed * across;
  motor.maxBackwardsSpeed = walkingMaxBackwardsSpeed * across;
  motor.followsAtOnce = false;
  motor.gravity = Gravity;
  motor.maxFallSpeed = 40;
  if (Swims()) {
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
  if (Swims()) {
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
  motor.inputMoveDirection = Owner().Rotation() * way;
  if (Mountable* mount = riding_.mount()) mount->simulateMovement(glm::length(way) > 0.1f);

  const bool grounded = motor.IsGrounded(), onFoot = wants && grounded && !underwater_;
  if (auto* sway = Anim::instance()) sway->idle = onFoot && view_ && view_->setFirst();
  if (footstepsSource_) {
    footstepsSource_->SetEnabled(onFoot);
    if (onFoot && !footstepsSource_->IsPlaying()) footstepsSource_->Play();
  }

  const bool climbs = wants && CheckForAutoJump();
  motor.inputJump = jumpPressed || climbs || (wants && AtShore());
  if (grounded) landing_ = climbs ? std::optional(Owner().Position().y + 1) : std::nullopt;
  steep_ = StepFollowsStep();
  if (steep_) motor.inputMoveDirection *= std::min(1.0f, ClimbingSpeed / motor.maxForwardSpeed);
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

engine::Physics::Filter PlayerMovement::Solid() const {
  using engine::Layer::Collectible, engine::Layer::Mask, engine::Layer::Nothing;
  return {~(Mask(Collectible) | Mask(Nothing)), engine::Triggers::Ignored, &Owner()};
}
std::optional<engine::Physics::Hit> PlayerMovement::Ray(vec3 from, vec3 way, float length) const {
  return engine::Physics::Ray(from, way, length, Solid());
}

/// What stands in the way is one cell high, with room above it and above the head.
bool PlayerMovement::CheckForAutoJump() const {
  constexpr float SecondsToRise = 0.25f, Depth = 0.5f;
  vec3 way = engine::Normalized(motor_->inputMoveDirection);
  if (way == vec3(0)) return false;
  vec3 from = Owner().Position();
  if (RidesCreature()) from.y += 0.5f - controller_->height / 2;
  // Who runs must jump earlier.
  float speed = glm::length(vec3(motor_->velocity.x, 0, motor_->velocity.z));
  // Who flies is held up by what touches his feet: no step lifts him but this one.
  const vec3 low =
      from - engine::Up * (mode_ == Mode::FLYING ? controller_->height / 2 - 0.05f : 0);
  auto step = Ray(low, way, std::max(1.0f, controller_->radius + speed * SecondsToRise));
  return step && !Ray(from, engine::Up, 2) &&
         !Ray(from + engine::Up, way, step->distance + Depth) &&
         !Ray(from + 2.0f * engine::Up, way, step->distance + Depth);
}

/// After one step, there is the next one at once.
bool PlayerMovement::StepFollowsStep() const {
  const vec3 way = engine::Normalized(motor_->inputMoveDirection);
  if (way == vec3(0) || (IsGrounded() ? !steep_ : !landing_)) return false;
  vec3 from = Owner().Position();
  if (!IsGrounded()) {
    if (steep_ && from.y < *landing_) return true;  // not up there yet
    // Jumps may follow each other between two physics steps: count the cells since the last known.
    from.y = *landing_ + std::max(std::floor(from.y - *landing_), 0.0f);
  }
  auto next = Ray(from, way, controller_->radius + (steep_ ? 2 : 1));
  return next && !Ray(from + engine::Up, way, next->distance + 0.5f);
}

void PlayerMovement::Walks(bool walks) const {
  PlayerGraphic* body = Player::Figure();
  if (auto* animator = body ? body->animator() : nullptr) animator->SetBool("walking", walks);
}

void PlayerMovement::RefreshCameraPos() {
  if (!cameraTransform_) return;
  float height = glm::mix(riding_.heightOnFoot(), controller_->height,
                          std::clamp(mountCameraTranslationLerpValue, 0.0f, 1.0f));
  cameraTransform_->SetLocalPosition(engine::Up * (height * 0.5f - easedStep_) + cameraOffset);
}

/// Steps lift the body at once, and the eyes after it.
void PlayerMovement::EaseSteps() {
  constexpr float Rate = 14;
  if (easedStep_ == 0 && motor_->stepped() == 0) return;
  easedStep_ = (easedStep_ + motor_->stepped()) * std::exp(-Rate * engine::Clock::Delta());
  if (std::abs(easedStep_) < 1e-3f) easedStep_ = 0;
  RefreshCameraPos();
}

// Riding and cut-scenes

void PlayerMovement::Mount(Mountable& mount) {
  carried_->Free();
  Unmount();
  riding_.Begin(mount);
  RefreshCameraPos();
  mode_ = mount.isFlying ? Mode::MOUNTED_FLYING : Mode::MOUNTED;
}

void PlayerMovement::Unmount() {
  if (!RidesCreature()) return;
  riding_.End();
  RefreshCameraPos();
  mode_ = Mode::WALKING;
  UpdateMode();
}

Standpoint PlayerMovement::PlaceOnFoot() const {
  Standpoint place = carried_->PlaceOnFoot();
  place.position.y -= riding_.MiddleAboveFoot();
  return place;
}

void PlayerMovement::StartCutscene(engine::Object& container, const CutsceneVoxelEvents& cutscene) {
  engine::Object& place = engine::CreateObject("place", &container);
  place.Add<engine::Animator>().controller = cutscene.cutsceneAnimatorController;
  cutscene_ = Carried::Take(place, {.turns = true, .inCutscene = true});
  StartRoutine([](engine::Ref<engine::Object> place, float seconds) -> engine::Routine {
    co_await engine::Seconds(seconds);
    engine::Destroy(place);  // which lets him go
  }(place, cutscene.duration));
}

void PlayerMovement::ShowAt(engine::Object& container, bool inCutscene) {
  const vec3 eyes = cameraTransform_ ? cameraTransform_->LocalPosition() : vec3(0);
  cutscene_ = Carried::Take(
      container, {.place = -eyes, .turns = true, .looksAhead = true, .inCutscene = inCutscene});
}
void PlayerMovement::StartCustomCutscene(engine::Object& container) { ShowAt(container, true); }
void PlayerMovement::StartInteractiveCutscene(engine::Object& container) {
  ShowAt(container, false);
}

}  // namespace Dunmarl
