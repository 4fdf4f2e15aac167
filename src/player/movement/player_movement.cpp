#include "player/movement/player_movement.h"

#include "common/scene/motions.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/store/store.h"
#include "framework/audio/mixers_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/devtools/developer_mode.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/looks/player_graphic.h"
#include "player/movement/mountable.h"
#include "player/movement/player_controller.h"
#include "player/player.h"
#include "ports/quests.h"
#include "screens/popups/toast_manager.h"
#include "voxel/behaviours/cutscene_voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(PlayerMovement)

using Common::Managers::Manager;
using engine::vec3;
namespace Store = engine::Store;

namespace {

constexpr float Gravity = 18;
/// The speed at which the player covers one cell during a jump. On a steep slope, a faster player
/// would run into each step.
constexpr float ClimbingSpeed = 2.1f;

/// Returns the factor on the flying speed, which only developers can change.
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

/// Stops the sound and the sway of walking, which would go on in a menu or a vehicle otherwise.
void PlayerMovement::StopWalkEffects() const {
  if (footstepsSource_) footstepsSource_->SetEnabled(false);
  if (auto* sway = Anim::instance()) sway->idle = false;
}

bool PlayerMovement::PlayerIsMoving() const {
  return playerInputX != 0 || playerInputY != 0 || jumpPressed || fallPressed;
}

void PlayerMovement::OnFrame() { SmoothSteps(); }

/// Says why the player is in the sky now.
static void TellOfTheFall() {
  using Common::Managers::Manager, Common::Managers::TranslationsManager;
  if (Manager::Contains<ToastManager>())
    Manager::Get<ToastManager>().ShowToast(
        TranslationsManager::GetText("fell.through.land",
                                     "Nobody can go deeper, so you come back from the sky!"),
        4);
}

void PlayerMovement::OnPhysicsStep() {
  if (movementBlock) playerInputX = playerInputY = 0, jumpPressed = fallPressed = false;
  if (!riding_.mount()) Unmount();  // in case the mount was destroyed
  UpdateMode();
  UpdateUnderwater();
  UpdateMotor();
  PerformMovement(playerInputX, playerInputY);
  AnimateWalking(mode_ == Mode::WALKING && (playerInputX != 0 || playerInputY != 0));
  if (vec3 position = Owner().Position(); position.y < MAX_DEPTH && !IsParked()) {
    Owner().SetPosition(PlaceToComeDown(position, 1));
    TellOfTheFall();
  }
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
  StopWalkEffects();
  AnimateWalking(false);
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
  constexpr float Eyes =
      PLAYER_UNDERWATER_HEIGHT - 0.5f;  // units from the body's middle up to the eyes
  return underwater_ ? waterSurface_ - Eyes - Owner().Position().y : 0;
}

/// Whether the player swims against land that is low enough to climb onto.
bool PlayerMovement::AtShore() const {
  // The player only climbs out if his eyes are no deeper below the water surface than this, and the
  // land is no higher above it.
  constexpr float Reach = 1.2f;
  if (!wasInWater_ || (playerInputX == 0 && playerInputY == 0) || !controller_->HitSide() ||
      eyesDepth() > Reach)
    return false;
  vec3 position = Owner().Position();
  return !Ray({position.x, waterSurface_ + Reach, position.z}, motor_->inputMoveDirection, 1);
}

/// Sets the vertical velocity in water. A swimmer who rises comes to rest with the head above the
/// surface, and climbs out at a shore.
void PlayerMovement::Swim() {
  constexpr float ClimbOutSpeed = 4;
  const float height = Owner().Position().y;
  if (Swims() && !wasInWater_) hVelocityY_.currentVelocity = motor_->velocity.y;
  const bool climbs = AtShore();
  wasInWater_ = Swims() || climbs;
  if (!wasInWater_) return;
  if (IsGrounded()) hVelocityY_.currentVelocity = std::max(hVelocityY_.currentVelocity, 0.0f);
  float speed = hVelocityY_.GetOutput(motor_->inputJump ? 1 : fallPressed ? -1 : 0);
  if (mode_ != Mode::FLYING)  // a flying player rises out of the water
    speed = std::min(speed, climbs ? ClimbOutSpeed : 5 * (waterSurface_ - height));
  // The higher the head is above the surface, the stronger is gravity.
  float weight = mode_ == Mode::MOUNTED ? 1 : Gravity * (1 - std::clamp(eyesDepth(), 0.0f, 1.0f));
  motor_->velocity.y = speed - weight * engine::Clock::PhysicsDelta();
}

// Walking and flying

void PlayerMovement::UpdateMotor() {
  CapsuleMotor& motor = *motor_;
  float forward = 1, sideways = 1;  // factors on the walking speed
  if (Mountable* mount = riding_.mount()) {
    forward = mount->speedMultiplier;
    sideways = std::max(forward / 2, 1.0f);
  }
  motor.maxForwardSpeed = walkingMaxForwardSpeed * forward;
  motor.maxSidewaysSpeed = walkingMaxSidewaysSpeed * sideways;
  motor.maxBackwardsSpeed = walkingMaxBackwardsSpeed * sideways;
  motor.followsAtOnce = false;
  motor.gravity = Gravity;
  motor.maxFallSpeed = 40;
  if (Swims()) {
    motor.gravity = 0;  // Swim() sets the vertical velocity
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
    if (!wasInWater_) {  // the player keeps the walking speed when entering the water
      hVelocityX_.currentVelocity = horizontal * hVelocityX_.maxVelocity;
      hVelocityZ_.currentVelocity = vertical * hVelocityZ_.maxVelocity;
    }
    horizontal = hVelocityX_.GetOutput(horizontal) * engine::Clock::PhysicsDelta();
    vertical = hVelocityZ_.GetOutput(vertical) * engine::Clock::PhysicsDelta();
  }
  // The speed grows with the square of the stick's offset, for precise slow movement.
  vec3 input(horizontal, 0, vertical);
  if (float size = glm::length(input); size > 1e-5f)
    input *= std::pow(std::min(size, 1.0f), 2.0f) / size;

  CapsuleMotor& motor = *motor_;
  motor.inputMoveDirection = Owner().Rotation() * input;
  if (Mountable* mount = riding_.mount()) mount->simulateMovement(glm::length(input) > 0.1f);

  const bool grounded = motor.IsGrounded(), onFoot = wants && grounded && !underwater_;
  if (auto* sway = Anim::instance()) sway->idle = onFoot && view_ && view_->setFirst();
  if (footstepsSource_) {
    footstepsSource_->SetEnabled(onFoot);
    if (onFoot && !footstepsSource_->IsPlaying()) footstepsSource_->Play();
  }

  const bool climbs = wants && CheckForAutoJump();
  motor.inputJump = jumpPressed || climbs || (wants && AtShore());
  if (grounded) landing_ = climbs ? std::optional(Owner().Position().y + 1) : std::nullopt;
  steep_ = IsNextStepAhead();
  if (steep_) motor.inputMoveDirection *= std::min(1.0f, ClimbingSpeed / motor.maxForwardSpeed);
  motor.extraHeight = jumpPressed ? 0.5f : 0.1f;
  bool jumps = motor.inputJump && grounded;
  if (jumps && !std::exchange(jumps_, jumps)) ReportJump();
  jumps_ = jumps;
}

void PlayerMovement::ReportJump() const {
  using namespace Gameplay::Audio;
  if (!underwater_) MixersManager::Play(GameSound::JUMP);
  Quests::get().OnJump();
}

engine::Physics::Filter PlayerMovement::Solid() const {
  using engine::Layer::Collectible, engine::Layer::Mask, engine::Layer::Nothing;
  return {~(Mask(Collectible) | Mask(Nothing)), engine::Triggers::Ignored, &Owner()};
}
std::optional<engine::Physics::Hit> PlayerMovement::Ray(vec3 from, vec3 direction,
                                                        float length) const {
  return engine::Physics::Ray(from, direction, length, Solid());
}

/// Whether the player moves against an obstacle of one cell's height that he can jump onto: there
/// must be room above the obstacle and above the player's head.
bool PlayerMovement::CheckForAutoJump() const {
  constexpr float SecondsToRise = 0.25f, Depth = 0.5f;
  vec3 direction = engine::Normalized(motor_->inputMoveDirection);
  if (direction == vec3(0)) return false;
  vec3 from = Owner().Position();
  if (RidesCreature()) from.y += 0.5f - controller_->height / 2;
  // A faster player must jump earlier.
  float speed = glm::length(vec3(motor_->velocity.x, 0, motor_->velocity.z));
  // A flying player is stopped by anything that touches his feet, because the capsule doesn't climb
  // small steps in the air. So the ray is cast at his feet.
  const vec3 low =
      from - engine::Up * (mode_ == Mode::FLYING ? controller_->height / 2 - 0.05f : 0);
  auto step = Ray(low, direction, std::max(1.0f, controller_->radius + speed * SecondsToRise));
  return step && !Ray(from, engine::Up, 2) &&
         !Ray(from + engine::Up, direction, step->distance + Depth) &&
         !Ray(from + 2.0f * engine::Up, direction, step->distance + Depth);
}

/// Whether the next step of a steep slope follows directly after the current one.
bool PlayerMovement::IsNextStepAhead() const {
  const vec3 direction = engine::Normalized(motor_->inputMoveDirection);
  if (direction == vec3(0) || (IsGrounded() ? !steep_ : !landing_)) return false;
  vec3 from = Owner().Position();
  if (!IsGrounded()) {
    if (steep_ && from.y < *landing_) return true;  // the jump hasn't reached the step yet
    // The player may have jumped again since the last physics step. Then the landing height is some
    // whole cells above the last known one.
    from.y = *landing_ + std::max(std::floor(from.y - *landing_), 0.0f);
  }
  auto next = Ray(from, direction, controller_->radius + (steep_ ? 2 : 1));
  return next && !Ray(from + engine::Up, direction, next->distance + 0.5f);
}

void PlayerMovement::AnimateWalking(bool walks) const {
  PlayerGraphic* body = Player::Figure();
  if (auto* animator = body ? body->animator() : nullptr) animator->SetBool("walking", walks);
}

void PlayerMovement::RefreshCameraPos() {
  if (!cameraTransform_) return;
  float height = glm::mix(riding_.heightOnFoot(), controller_->height,
                          std::clamp(mountCameraTranslationLerpValue, 0.0f, 1.0f));
  cameraTransform_->SetLocalPosition(engine::Up * (height * 0.5f - easedStep_) + cameraOffset);
}

/// Moves the camera smoothly over steps, which lift the body at once.
void PlayerMovement::SmoothSteps() {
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
  Standpoint standpoint = carried_->PlaceOnFoot();
  standpoint.position.y -= riding_.MiddleAboveFoot();
  return standpoint;
}

void PlayerMovement::StartCutscene(engine::Object& container, const CutsceneVoxelEvents& cutscene) {
  engine::Object& carrier = engine::CreateObject("place", &container);
  carrier.Add<engine::Animator>().controller = cutscene.cutsceneAnimatorController;
  cutscene_ = Carried::Take(carrier, {.turns = true, .inCutscene = true});
  StartRoutine([](engine::Ref<engine::Object> carrier, float seconds) -> engine::Routine {
    co_await engine::Seconds(seconds);
    engine::Destroy(carrier);  // also sets the player down
  }(carrier, cutscene.duration));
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
