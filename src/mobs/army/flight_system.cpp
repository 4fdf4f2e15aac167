/*
 * Moves a plane in each physics step, either through the autopilot or by stored control input. The
 * control methods only store rates and speeds, which the next step applies. A manual step first
 * sets the velocity, then turns the plane and updates the speed, so the velocity comes from the
 * heading and speed of the step before.
 */
#include "mobs/army/flight_system.h"

#include "engine/bodies/physics.h"
#include "engine/core/clock.h"

using engine::vec3, engine::quat, engine::Clamp01;

REGISTER_COMPONENT(FlightSystem)

void FlightSystem::OnStart() {
  body_ = Owner().Get<engine::Body>();
  mainRot_ = Owner().Rotation();
  moveSpeed_ = Speed;
}

// The controls

void FlightSystem::AxisControl(float x, float y) {
  const float pitchLimit = SimpleControl ? LimitAxisControl.x : LimitAxisControl.y;
  if (!isLanding_) roll_ = SpeedRoll * std::clamp(x, -LimitAxisControl.x, LimitAxisControl.x);
  if (!isLanding_ || velocitySpeed_ > SpeedTakeoff)
    pitch_ = SpeedPitch * std::clamp(y, -pitchLimit, pitchLimit);
}

// The input adds to the yaw rate, which TurnByControls lets fade again.
void FlightSystem::TurnControl(float x) { yaw_ += engine::Clock::Delta() * x * SpeedYaw; }

void FlightSystem::SpeedUp(float delta) {
  speedDelta_ = std::max(delta, 0.0f);
  if (delta <= 0) return;
  const float fraction = Clamp01(engine::Clock::Delta() * AccelerationSpeed);
  moveSpeed_ = std::clamp(std::lerp(moveSpeed_, SpeedMax, fraction), 0.0f, SpeedMax);
}

quat FlightSystem::ConstraintRotation(quat rotation) {
  constexpr float MaxPitch = 30;  // degrees by which the nose may point up or down
  vec3 angles = engine::ToEuler(rotation);
  // Angles are first brought into -180 to 180. Otherwise 350 degrees, which is 10 below zero,
  // would be clamped to 30 instead of kept as -10.
  angles.x = std::clamp(std::remainder(angles.x, 360.0f), -MaxPitch, MaxPitch);
  return engine::FromEuler(angles);
}

float FlightSystem::SignedAngleBetween(vec3 a, vec3 b, vec3 normal) {
  const vec3 cross = glm::cross(a, b);
  // Both arguments contain the lengths of `a` and `b`, which cancel out, so the vectors needn't be
  // normalized.
  const float degrees = glm::degrees(std::atan2(glm::length(cross), glm::dot(a, b)));
  return glm::dot(normal, cross) < 0 ? -degrees : degrees;
}

// The flight

void FlightSystem::OnPhysicsStep() {
  if (!body_) return;
  if (AutoPilot) {
    autopilot.Fly(*body_, *model);
    // Manual flight thereby continues from the current heading when AutoPilot is switched off.
    mainRot_ = Owner().Rotation();
  } else {
    const float seconds = engine::Clock::PhysicsDelta();
    MoveAlongNose(seconds);
    TurnByControls(seconds);
    UpdateSpeed(seconds);
  }
  isLanding_ = false;
}

void FlightSystem::TurnByControls(float seconds) {
  // Positive pitch points down. With SpeedTakeoff at 40, a speed of 40 gives a lift of 0.5, so the
  // nose drops by 0.25 degrees a step.
  const float noseDrop = isLanding_ ? 0 : (1 - Lift()) * 0.5f;
  mainRot_ = mainRot_ * engine::FromEuler({pitch_ + noseDrop, yaw_, -roll_});
  auto level = [&](bool x, bool y, bool z) {
    const vec3 now = engine::ToEuler(mainRot_);
    const quat target = engine::FromEuler({x ? 1 : now.x, y ? 1 : now.y, z ? 1 : now.z});
    mainRot_ = glm::slerp(mainRot_, target, Clamp01(2 * seconds));
  };
  if (SimpleControl) level(FixedX, FixedY, FixedZ);
  // Landing levels pitch and roll, but leaves the heading alone.
  if (isLanding_) level(true, false, true);
  mainRot_ = ConstraintRotation(mainRot_);
  Owner().SetRotation(mainRot_);
  yaw_ *= 1 - Clamp01(seconds * yMul);
}

void FlightSystem::MoveAlongNose(float seconds) {
  vec3 velocity = Owner().Forward() * velocitySpeed_;
  if (isLanding_) {
    gravityVelocity_ = 0;
  } else if (body_->useGravity) {
    const vec3 gravity = engine::Physics::Gravity();
    // In level flight `dive` is -0.5. Without lift the sum below is 1 - 0 - 0.5 = 0.5, so the
    // plane falls at half of gravity; at full lift it is -0.5, and the fall fades to 0.
    const float dive =
        glm::dot(engine::Normalized(gravity), engine::Normalized(velocity) + 0.5f * engine::Up);
    gravityVelocity_ = std::min(gravityVelocity_ + seconds * gravity.y * (1 - Lift() + dive), 0.0f);
  }
  velocity.y += gravityVelocity_;
  body_->SetVelocity(velocity);
}

void FlightSystem::UpdateSpeed(float seconds) {
  // While the plane lands, moveSpeed_ approaches 0 by the fraction Braking a second. Otherwise it
  // approaches Speed by the fraction BackToCruise a second.
  constexpr float Braking = 0.2f, BackToCruise = 0.1f;
  if (isLanding_) roll_ /= 2;
  // The base speed is left out in a landing, so that the plane can come to rest.
  velocitySpeed_ = isLanding_ ? moveSpeed_ : Speed + moveSpeed_;
  // After an input of 1 or more the speed is held, even in a landing, until SpeedUp gets a smaller
  // one.
  if (speedDelta_ >= 1) return;
  moveSpeed_ = isLanding_ ? std::lerp(moveSpeed_, 0.0f, Clamp01(seconds * Braking))
                          : std::lerp(moveSpeed_, Speed, Clamp01(seconds * BackToCruise));
}

void FlightSystem::OnFrame() {
  constexpr float SpinSpeed = 1000;  // degrees a second by which the propeller turns
  if (!propeller || autopilot.isFalling()) return;
  const float angle = std::fmod(float(engine::Clock::Time()) * SpinSpeed, 360.0f);
  propeller->SetLocalAngles({0, 0, angle});
}
