#include "player/movement/capsule_motor.h"

#include "engine/core/clock.h"

namespace Dunmarl {

REGISTER_COMPONENT(CapsuleMotor)

using engine::vec3;

namespace {
constexpr float MaxFrameTime = 0.1f;  // seconds; a longer frame doesn't move the player farther
}

bool CapsuleMotor::IsGrounded() const { return mover_ && mover_->Grounded(); }

void CapsuleMotor::Carry(bool carried) {
  velocity = vec3(0);
  heldHeight_ = pushed_ = 0;
  if (mover_) mover_->SetEnabled(!carried);
}

void CapsuleMotor::Push(vec3 change) {
  constexpr float KnockbackTime = 0.12f;  // seconds in which the player can't steer
  if (carried) return;
  velocity += change;
  pushed_ = KnockbackTime;
}

void CapsuleMotor::OnFrame() {
  engine::CapsuleMover* mover = mover_;
  float seconds = std::min(engine::Clock::Delta(), MaxFrameTime);
  stepped_ = 0;
  if (!mover || !mover->Running() || seconds <= 0) return;
  Accelerate(seconds);
  float up = RiseAndFall(seconds), before = Owner().Position().y;
  bool walks = mover->Grounded() && up <= 0;
  mover->Move({velocity.x * seconds, up, velocity.z * seconds});
  if (walks && mover->Grounded()) stepped_ = Owner().Position().y - before;
  if (mover->Grounded() || (velocity.y > 0 && mover->HitCeiling())) velocity.y = heldHeight_ = 0;
}

/// Accelerates to the input velocity. Walls don't reduce the velocity, so the player goes on at
/// full speed where a wall ends.
void CapsuleMotor::Accelerate(float seconds) {
  if (pushed_ > 0) {
    pushed_ -= seconds;
    return;
  }
  vec3 input = glm::inverse(Owner().Rotation()) * inputMoveDirection;
  input.x *= maxSidewaysSpeed;
  input.z *= input.z > 0 ? maxForwardSpeed : maxBackwardsSpeed;
  vec3 wanted = Owner().Rotation() * vec3(input.x, 0, input.z);
  vec3 change = wanted - vec3(velocity.x, 0, velocity.z);
  float maxChange = (IsGrounded() ? maxGroundAcceleration : maxAirAcceleration) * seconds;
  if (float size = glm::length(change); size > maxChange && !followsAtOnce)
    change *= maxChange / size;
  velocity += change;
}

/// Updates the vertical velocity and returns the distance to move up in this time. The result
/// doesn't depend on the frame rate.
float CapsuleMotor::RiseAndFall(float seconds) {
  if (IsGrounded() && inputJump && gravity > 0) {
    velocity.y = std::sqrt(2 * gravity * baseHeight);
    heldHeight_ = extraHeight;
  }
  if (!inputJump) heldHeight_ = 0;
  // While the jump button is held, the jump begins without gravity.
  float held = 0;
  if (heldHeight_ > 0 && velocity.y > 0) {
    held = std::min(heldHeight_, velocity.y * seconds);
    heldHeight_ -= held;
    seconds -= held / velocity.y;
  }
  float before = velocity.y;
  velocity.y = std::max(before - gravity * seconds, -maxFallSpeed);
  return held + (before + velocity.y) / 2 * seconds;
}

}  // namespace Dunmarl
