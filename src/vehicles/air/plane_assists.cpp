// The plane's pilot assists. Most of them only change the input that the flight model gets.
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "player/player.h"
#include "vehicles/air/plane_controller.h"

using engine::ForceMode;
using engine::vec3;

namespace {
constexpr float SteepestPitch = 32;                 // degrees
constexpr float TakeOffSpeed = 9, GlideSpeed = 10;  // units a second
constexpr float Airborne = 3;                       // units above the ground
}  // namespace

/// The pilot's stick chooses a pitch. In the result, `y` is the stick that turns the nose there.
Steering PlaneController::Assisted(const Steering& pilot) {
  constexpr float Rights = 0.05f, Level = 3;  // part in each physics step; degrees
  const bool backsOff = BackOffWhenStuck(pilot);
  body().useGravity = !isInUse();  // an empty plane sinks faster
  if (backsOff || !isInUse()) {
    Stabilize(Rights);
    return {};
  }
  Steering input = PitchTowardsAim(SteerTowardsAim(AvoidHills(pilot)));
  const float pitch = -glm::degrees(std::asin(std::clamp(Owner().Forward().y, -1.0f, 1.0f)));
  const float stickY = std::clamp((WantedPitch(input) - pitch) / SteepestPitch, -1.0f, 1.0f);
  if (input.isThrustHold)
    RiseOverLedge();
  else if (Height() < Airborne)
    input.isThrustHold = Taxi(input);
  else  // it glides as long as the nose isn't up
    input.isThrustHold = pitch > -Level && thrust_ < ThrustFor(GlideSpeed);
  input.y = stickY;
  return input;
}

/// Returns degrees, positive for nose down. It takes off by itself, and dips when it is too slow.
float PlaneController::WantedPitch(const Steering& input) const {
  constexpr float Rising = 14, StallSlope = 22;
  const float speed = GetForwardVelocity();
  float wanted = input.y * SteepestPitch * (invertControls ? -1.0f : 1.0f);
  if (speed < TakeOffSpeed) {
    const float stall = 1 - std::max(speed, 0.0f) / TakeOffSpeed;
    return Height() > Airborne ? std::max(wanted, 0.0f) + stall * StallSlope : 0;
  }
  if (input.isThrustHold && input.y == 0) wanted -= Rising * (1 - Height() / Sight);
  return Owner().Position().y > Ceiling ? std::max(wanted, 2.0f) : wanted;
}

/// An armed plane climbs and dives towards the pilot's aim, but never into the ground.
Steering PlaneController::PitchTowardsAim(Steering input) const {
  constexpr float Level = 5;  // degrees
  if (!IsAiming() || input.y != 0 || Height() < Airborne) return input;
  const float up = glm::degrees(std::asin(Player::get()->Eyes().Forward().y));
  if (up > Level || (up < -Level && Height() >= Sight))
    input.y = std::clamp(-up / SteepestPitch, -1.0f, 1.0f) * (invertControls ? -1.0f : 1.0f);
  return input;
}

/// Near the ground the stick alone moves the plane at a walking pace, and otherwise it brakes.
/// Returns whether that needs thrust in this step.
bool PlaneController::Taxi(const Steering& input) {
  constexpr float Pace = 4, Creep = 0.1f, Brakes = 0.97f;
  if (input.y < 0) body().AddForce(Owner().Forward() * ThrustFor(input.y * Pace));
  // The plane only turns while it has some thrust.
  const float wanted = std::max(input.y * Pace, input.x != 0 ? Creep : 0);
  if (thrust_ < ThrustFor(wanted)) return true;
  thrust_ *= Brakes;
  return false;
}

/// Whether terrain is in the flight path, `aside` degrees to the right of the nose.
bool PlaneController::HillAhead(float aside) const {
  using namespace engine;
  constexpr float Seconds = 2.4f, Below = 2;
  const vec3 way = FromEuler({-6, Owner().Angles().y + aside, 0}) * Forward;
  const Physics::Filter land{Layer::Mask(Layer::Terrain), Triggers::Ignored};
  return Physics::Ray(Owner().Position() - Up * Below, way, GetForwardVelocity() * Seconds, land)
      .has_value();
}

/// Steers over hills and around mountains while the pilot leaves the stick alone.
Steering PlaneController::AvoidHills(Steering input) const {
  constexpr float Wings = 12, Aside = 35;  // degrees
  if (Height() < Airborne || !input.isThrustHold || input.x != 0 || input.y != 0) return input;
  const bool left = HillAhead(-Wings), right = HillAhead(Wings);
  if (!left && !right && !HillAhead(0)) return input;
  const bool toTheRight = left == right ? !HillAhead(Aside) : left;
  input.x = toTheRight ? 1 : -1;
  input.y = invertControls ? 1 : -1;
  return input;
}

/// In front of a ledge the plane rises without a run-up, so that it gets out of every hollow.
void PlaneController::RiseOverLedge() const {
  using namespace engine;
  constexpr float Low = 3, Rises = 5, Firmness = 8;  // units; units a second; parts a second
  const vec3 ahead = Normalized(Owner().Forward() * vec3(1, 0, 1)), here = Owner().Position();
  const float nose = 2.6f + std::max(GetForwardVelocity(), 0.0f) * 0.35f;
  auto isLandAhead = [&](float above) {
    return Physics::Ray(here + above * Up, ahead, nose,
                        {Layer::Mask(Layer::Terrain), Triggers::Ignored})
        .has_value();
  };
  const bool isHeldUp = isLandAhead(-0.9f) || isLandAhead(-0.15f) || isLandAhead(0.5f);
  if (!isHeldUp || (isLandAhead(Low) && isLandAhead(2 * Low))) return;
  body().AddForce(Up * (Rises - body().Velocity().y) * Firmness, ForceMode::Acceleration);
}

/// A plane that keeps pushing against a wall or a tree backs off and turns aside. Returns true
/// while it does.
bool PlaneController::BackOffWhenStuck(const Steering& input) {
  constexpr float Slow = 0.7f, Patience = 1.5f, Lasts = 1.6f, Speed = 3, Turns = 60;
  const float seconds = engine::Clock::PhysicsDelta();
  if (backOffSecondsLeft_ <= 0) {
    const bool pushes = input.isThrustHold || input.y > 0.5f;
    const bool stands = glm::length(body().Velocity()) < Slow;
    // Releasing the key for a moment doesn't start the wait again.
    stuckSeconds_ = stands ? std::max(stuckSeconds_ + (pushes ? seconds : -seconds), 0.0f) : 0;
    if (stuckSeconds_ < Patience) return false;
    stuckSeconds_ = 0;
    backOffSecondsLeft_ = Lasts;
  }
  backOffSecondsLeft_ -= seconds;
  thrust_ = 0;
  body().AddForce(Owner().Forward() * ThrustFor(-Speed));
  body().SetAngularVelocity(engine::Up * glm::radians(Turns));
  return true;
}
