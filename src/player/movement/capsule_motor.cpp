#include "player/movement/capsule_motor.h"

#include "engine/core/clock.h"

namespace Dunmarl {

REGISTER_COMPONENT(CapsuleMotor)

using engine::vec3;

namespace {
constexpr float LongestStep = 0.1f;  // seconds; after a stand-still it goes on from where it was
}

bool CapsuleMotor::IsGrounded() const { return mover_ && mover_->Grounded(); }

void CapsuleMotor::Carry(bool carried) {
  velocity = vec3(0);
  heldHeight_ = pushed_ = 0;
  if (mover_) mover_->SetEnabled(!carried);
}

void CapsuleMotor::Push(vec3 speed) {
  constexpr float Staggers = 0.12f;
  if (carried) return;
  velocity += speed;
  pushed_ = Staggers;
}

void CapsuleMotor::OnFrame() {
  engine::CapsuleMover* mover = mover_;
  float seconds = std::min(engine::Clock::Delta(), LongestStep);
  stepped_ = 0;
  if (!mover || !mover->Running() || seconds <= 0) return;
  Accelerate(seconds);
  float up = RiseAndFall(seconds), before = Owner().Position().y;
  bool walks = mover->Grounded() && up <= 0;
  mover->Move({velocity.x * seconds, up, velocity.z * seconds});
  if (walks && mover->Grounded()) stepped_ = Owner().Position().y - before;
  if (mover->Grounded() || (velocity.y > 0 && mover->HitCeiling())) velocity.y = heldHeight_ = 0;
}

/// Walls don't slow it down: where one ends, the way goes on at full speed.
void CapsuleMotor::Accelerate(float seconds) {
  if (pushed_ > 0) {
    pushed_ -= seconds;
    return;
  }
  vec3 way = glm::inverse(Owner().Rotation()) * inputMoveDirection;
  way.x *= maxSidewaysSpeed;
  way.z *= way.z > 0 ? maxForwardSpeed : maxBackwardsSpeed;
  vec3 wanted = Owner().Rotation() * vec3(way.x, 0, way.z);
  vec3 change = wanted - vec3(velocity.x, 0, velocity.z);
  float most = (IsGrounded() ? maxGroundAcceleration : maxAirAcceleration) * seconds;
  if (float size = glm::length(change); size > most && !followsAtOnce) change *= most / size;
  velocity += change;
}

/// The way up in this time; exact for frames of any length.
float CapsuleMotor::RiseAndFall(float seconds) {
  if (IsGrounded() && inputJump && gravity > 0) {
    velocity.y = std::sqrt(2 * gravity * baseHeight);
    heldHeight_ = extraHeight;
  }
  if (!inputJump) heldHeight_ = 0;
  // A held jump begins weightless.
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
