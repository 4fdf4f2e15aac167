// The plane's pilot assists. Most of them only change the input that the flight model gets.
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "player/player.h"
#include "vehicles/air/plane_controller.h"

using engine::ForceMode;
using engine::vec3;

namespace {
constexpr float MaxPitch = 32;  // degrees that the nose points up or down at full stick
constexpr float TakeOffSpeed = 9, GlideSpeed = 10;  // units a second
constexpr float Airborne = 3;  // units above the ground from which the plane counts as flying
}  // namespace

/// The pilot's stick chooses how steeply the plane flies. Returns the input that turns its nose to
/// that pitch.
Steering PlaneController::Assisted(const Steering& pilot) {
  constexpr float LevelRate =
      0.05f;                      // the fraction of the tilt that is removed in each physics step
  constexpr float MaxNoseUp = 3;  // degrees at which the plane still glides
  const bool backsOff = BackOffWhenStuck(pilot);
  body().useGravity = !isInUse();  // an empty plane sinks faster
  if (backsOff || !isInUse()) {
    Stabilize(LevelRate);
    return {};
  }
  Steering input = PitchTowardsAim(SteerTowardsAim(AvoidHills(pilot)));
  const float pitch = -glm::degrees(std::asin(std::clamp(Owner().Forward().y, -1.0f, 1.0f)));
  const float stickY = std::clamp((TargetPitch(input) - pitch) / MaxPitch, -1.0f, 1.0f);
  if (input.isThrustHold)
    RiseOverLedge();
  else if (Height() < Airborne)
    input.isThrustHold = Taxi(input);
  else  // without thrust the plane glides, unless its nose points up
    input.isThrustHold = pitch > -MaxNoseUp && thrust_ < ThrustFor(GlideSpeed);
  input.y = stickY;
  return input;
}

/// Returns the pitch to fly with in degrees, positive for nose down. The plane takes off by itself,
/// and dips its nose when it is too slow.
float PlaneController::TargetPitch(const Steering& input) const {
  // Degrees: the nose points up by TakeOffPitch when the plane takes off, and down by up to
  // StallPitch when it is too slow to fly.
  constexpr float TakeOffPitch = 14, StallPitch = 22;
  const float speed = GetForwardVelocity();
  float target = input.y * MaxPitch * (invertControls ? -1.0f : 1.0f);
  if (speed < TakeOffSpeed) {
    const float stall = 1 - std::max(speed, 0.0f) / TakeOffSpeed;
    return Height() > Airborne ? std::max(target, 0.0f) + stall * StallPitch : 0;
  }
  if (input.isThrustHold && input.y == 0) target -= TakeOffPitch * (1 - Height() / MaxHeight);
  return Owner().Position().y > Ceiling ? std::max(target, 2.0f) : target;
}

/// An armed plane climbs and dives towards the pilot's aim, but never into the ground.
Steering PlaneController::PitchTowardsAim(Steering input) const {
  // The aim only changes the pitch from this many degrees above or below the horizon.
  constexpr float DeadZone = 5;
  if (!IsAiming() || input.y != 0 || Height() < Airborne) return input;
  const float up = glm::degrees(std::asin(Player::get()->Eyes().Forward().y));
  if (up > DeadZone || (up < -DeadZone && Height() >= MaxHeight))
    input.y = std::clamp(-up / MaxPitch, -1.0f, 1.0f) * (invertControls ? -1.0f : 1.0f);
  return input;
}

/// Moves a plane on the ground at a walking pace while the pilot pushes the stick, and brakes it
/// otherwise. Returns whether the plane needs thrust in this step.
bool PlaneController::Taxi(const Steering& input) {
  // The plane rolls with TaxiSpeed at full stick, and with at least MinTurnSpeed while it turns,
  // both in units a second.
  constexpr float TaxiSpeed = 4, MinTurnSpeed = 0.1f;
  constexpr float Braking = 0.97f;  // the thrust's factor in each step
  if (input.y < 0) body().AddForce(Owner().Forward() * ThrustFor(input.y * TaxiSpeed));
  // The plane only turns while it has some thrust.
  const float speed = std::max(input.y * TaxiSpeed, input.x != 0 ? MinTurnSpeed : 0);
  if (thrust_ < ThrustFor(speed)) return true;
  thrust_ *= Braking;
  return false;
}

/// Whether the plane would soon hit terrain if it flew that many degrees to the right of its nose.
bool PlaneController::HillAhead(float degreesRight) const {
  using namespace engine;
  constexpr float Seconds = 2.4f, Below = 2;
  const vec3 direction = FromEuler({-6, Owner().Angles().y + degreesRight, 0}) * Forward;
  const Physics::Filter land{Layer::Mask(Layer::Terrain), Triggers::Ignored};
  return Physics::Ray(Owner().Position() - Up * Below, direction, GetForwardVelocity() * Seconds,
                      land)
      .has_value();
}

/// Steers over hills and around mountains while the pilot leaves the stick alone.
Steering PlaneController::AvoidHills(Steering input) const {
  // The plane looks for hills straight ahead and Near degrees to each side. If that doesn't tell
  // which way is free, it looks Far degrees to the right.
  constexpr float Near = 12, Far = 35;
  if (Height() < Airborne || !input.isThrustHold || input.x != 0 || input.y != 0) return input;
  const bool left = HillAhead(-Near), right = HillAhead(Near);
  if (!left && !right && !HillAhead(0)) return input;
  const bool toTheRight = left == right ? !HillAhead(Far) : left;
  input.x = toTheRight ? 1 : -1;
  input.y = invertControls ? 1 : -1;
  return input;
}

/// Lifts the plane over a ledge in front of it without a run-up, so that it can leave any hollow.
void PlaneController::RiseOverLedge() const {
  using namespace engine;
  constexpr float LedgeHeight = 3, RiseSpeed = 5;  // units; units a second
  constexpr float Rate = 8;                        // per second, at which it approaches RiseSpeed
  const vec3 forward = Normalized(Owner().Forward() * vec3(1, 0, 1)), here = Owner().Position();
  const float nose = 2.6f + std::max(GetForwardVelocity(), 0.0f) * 0.35f;
  auto isLandAhead = [&](float above) {
    return Physics::Ray(here + above * Up, forward, nose,
                        {Layer::Mask(Layer::Terrain), Triggers::Ignored})
        .has_value();
  };
  const bool isHeldUp = isLandAhead(-0.9f) || isLandAhead(-0.15f) || isLandAhead(0.5f);
  if (!isHeldUp || (isLandAhead(LedgeHeight) && isLandAhead(2 * LedgeHeight))) return;
  body().AddForce(Up * (RiseSpeed - body().Velocity().y) * Rate, ForceMode::Acceleration);
}

/// A plane that keeps pushing against a wall or a tree backs off and turns aside. Returns true
/// while it does.
bool PlaneController::BackOffWhenStuck(const Steering& input) {
  // A plane that pushes for StuckTime seconds and stays slower than StuckSpeed units a second is
  // stuck.
  constexpr float StuckSpeed = 0.7f, StuckTime = 1.5f;
  // It then backs off for BackOffTime seconds with Speed units a second, and turns by TurnSpeed
  // degrees a second.
  constexpr float BackOffTime = 1.6f, Speed = 3, TurnSpeed = 60;
  const float seconds = engine::Clock::PhysicsDelta();
  if (backOffSecondsLeft_ <= 0) {
    const bool pushes = input.isThrustHold || input.y > 0.5f;
    const bool stands = glm::length(body().Velocity()) < StuckSpeed;
    // The plane still counts as stuck if the pilot only releases the key for a moment.
    stuckSeconds_ = stands ? std::max(stuckSeconds_ + (pushes ? seconds : -seconds), 0.0f) : 0;
    if (stuckSeconds_ < StuckTime) return false;
    stuckSeconds_ = 0;
    backOffSecondsLeft_ = BackOffTime;
  }
  backOffSecondsLeft_ -= seconds;
  thrust_ = 0;
  body().AddForce(Owner().Forward() * ThrustFor(-Speed));
  body().SetAngularVelocity(engine::Up * glm::radians(TurnSpeed));
  return true;
}
