#include "vehicles/road/hover_car.h"

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(HoverCar)

using engine::vec3;

void HoverCar::OnCreated() {
  VehicleController::OnCreated();
  if (steeringWheel) steeringWheelRest_ = steeringWheel->LocalRotation();
}

void HoverCar::Drive() {
  constexpr float AirGrip = 0.01f, AirDrag = 0.1f;
  // Without looking ahead, a fast car would run its nose into the second step of a slope.
  constexpr float LookAhead = 0.12f;  // seconds
  const int carried = HoverForce{hoverForce, hoverDamping, LookAhead}.Lift(body(), hoverPoints);
  body().frozenPosition = {};
  KeepHeading();
  const bool isOnWater = std::ranges::any_of(hoverPoints, &HoverPoint::onWater);
  body().drag = !carried ? AirDrag : isOnWater ? waterDrag : groundedDrag;
  if (!carried) body().AddForce(-engine::Up * gravity, engine::ForceMode::Acceleration);
  Accelerate(carried ? 1 : AirGrip);
  KeepUpright(carried);
}

bool HoverCar::IsStraight() const {
  constexpr float StraightStick = 0.1f;
  return std::abs(steering().x) < StraightStick;
}

/// Undoes the turns that bumps and slopes cause while the driver doesn't steer.
void HoverCar::KeepHeading() {
  constexpr float MaxDrift = 5;  // degrees in one step; other code has made a greater turn
  const vec3 forward = Owner().Forward();
  const float heading = glm::degrees(std::atan2(forward.x, forward.z));
  const float drift = std::remainder(heading - heading_, 360.0f);
  body().frozenRotation.y = IsStraight();
  if (IsStraight() && std::abs(drift) < MaxDrift)
    Owner().SetRotation(engine::FromEuler({0, -drift, 0}) * Owner().Rotation());
  else
    heading_ = heading;
}

/// Keeps a parked car upright, and afloat in water. On land its brakes hold it, even on a slope.
void HoverCar::Rest() {
  constexpr float Draught = 1.5f;  // how far the car sinks into water, in units below its origin
  KeepUpright(true);
  const auto below =
      Dunmarl::Engine::PositionToVoxelInfo(Owner().Position() - engine::Up * Draught);
  const bool floats = below && below.GetVoxel() == Dunmarl::Engine::usefulIDs.waterBlockID;
  body().frozenRotation.y = !floats;
  body().frozenPosition = {.x = !floats, .z = !floats};
  if (!floats) return;
  HoverForce{hoverForce, hoverDamping}.Lift(body(), hoverPoints);
  body().drag = waterDrag;
}

void HoverCar::Accelerate(float grip) {
  constexpr float DeadZone = 0.1f;
  constexpr float StandingSpeed = 0.5f;  // the brakes stop a slower car that isn't driven on
  const float stick = steering().y, forwardSpeed = GetForwardVelocity();
  // The engine pushes along the land, and the springs lift the car over steps. Pushed along its
  // raised nose, it would drive up a trunk.
  const vec3 heading = engine::Normalized(Owner().Forward() * vec3(1, 0, 1));
  if (std::abs(stick) > DeadZone)
    body().AddForce(heading * stick * grip *
                    (stick > 0 ? forwardAcceleration : reverseAcceleration));
  const float turnValue = std::abs(forwardSpeed) > turringMinimum ? steering().x : 0;
  Turn((forwardSpeed < 0 ? -turnValue : turnValue) * grip);
  const vec3 velocity = body().Velocity();
  const float speed = glm::length(velocity);
  if (speed < 0.01f || grip < 1) return;
  const float slip = glm::degrees(std::acos(std::min(std::abs(forwardSpeed) / speed, 1.0f)));
  const bool brakes = IsStraight() && std::abs(stick) < DeadZone && speed < StandingSpeed;
  body().SetVelocity(brakes ? vec3(0, velocity.y, 0)
                            : velocity * dumpValueByVelocityAngle.At(slip));
  LimitSpeed();
}

void HoverCar::Turn(float turnValue) { body().AddOwnTorque(engine::Up * turnStrength * turnValue); }

/// Rights the car in the air, and keeps it from tipping over. Puts it back on its wheels when it
/// lies on its side or roof.
void HoverCar::KeepUpright(bool grounded) {
  constexpr float Righting = 6;    // how strongly the car turns upright in the air, in radians/s²
  constexpr float LyingUp = 0.5f;  // the up axis of a lying car points up less than this
  constexpr float LyingTime = 1;   // seconds until the car is put upright
  const vec3 up = Owner().Up();
  if (!grounded)
    body().AddTorque(glm::cross(up, engine::Up) * Righting, engine::ForceMode::Acceleration);
  if (isInUse() || up.y > LyingUp) LimitTilt();
  lying_ = up.y < LyingUp ? lying_ + engine::Clock::PhysicsDelta() : 0;
  if (lying_ < LyingTime) return;
  lying_ = 0;
  Owner().SetPosition(Owner().Position() + engine::Up);
  Owner().SetAngles({0, Owner().Angles().y, 0});
  body().SetAngularVelocity(vec3(0));
}

/// Stops the car from tilting further than a steep slope would tilt it, and turns it back to there.
void HoverCar::LimitTilt() {
  constexpr float MaxTilt = 35, ReturnRate = 25;  // degrees; how quickly it turns back, per second
  const vec3 upright = glm::cross(Owner().Up(), engine::Up);  // the axis about which it turns back
  const float excess = std::acos(std::clamp(Owner().Up().y, -1.0f, 1.0f)) - glm::radians(MaxTilt);
  if (excess <= 0 || upright == vec3(0)) return;
  const vec3 axis = glm::normalize(upright), spin = body().AngularVelocity();
  const float missing = excess * ReturnRate - glm::dot(spin, axis);
  if (missing > 0) body().SetAngularVelocity(spin + axis * missing);
}

float HoverCar::LeanFraction() const {
  return std::clamp(body().AngularVelocity().y * GetForwardVelocity() / 15, -1.0f, 1.0f);
}

/// Returns how far the visible body must be raised so that no steps stick into it. The springs
/// measure the ground only at the corners, and are too slow for stairs.
float HoverCar::DepthInSteps() const {
  // The search begins Floor units above the body's lower side and goes up in steps of Precision
  // units. Ground that is solid for Wall units from there is a wall, not a step.
  constexpr float Floor = 0.5f, Wall = 1.2f, Precision = 0.1f;
  const auto* body = colliderStatic
                         ? colliderStatic->GetInChildren<engine::BoxCollider>(engine::Search::All)
                         : nullptr;
  if (!body) return 0;
  float deepest = 0;
  for (const float x : {-0.35f, 0.0f, 0.35f})
    for (const float z : {-0.45f, -0.2f, 0.0f, 0.2f, 0.45f}) {
      const vec3 bottom =
          Owner().ToWorld(body->center + body->size * vec3(x, -0.5f, z)) + Floor * Owner().Up();
      float depth = 0;
      while (depth < Wall && Dunmarl::Standing::IsSolid(bottom + depth * engine::Up))
        depth += Precision;
      if (depth < Wall) deepest = std::max(deepest, depth);
    }
  return deepest;
}

void HoverCar::OnFrame() {
  // How quickly the body leans in a bend, rises over steps and sinks again, as rates per second.
  constexpr float LeanRate = 6, LiftRate = 8, SinkRate = 2;
  // An empty car isn't updated if it leans by fewer degrees and is raised by fewer units than this.
  constexpr float MinVisible = 0.01f;
  if (!isInUse() && std::abs(leaning_) < MinVisible && lift_ < MinVisible) return;
  auto fraction = [](float rate) { return 1 - std::exp(-rate * engine::Clock::Delta()); };
  leaning_ += ((isInUse() ? -LeanFraction() * lean : 0) - leaning_) * fraction(LeanRate);
  const float depth = isInUse() ? DepthInSteps() : 0;
  lift_ += (depth - lift_) * fraction(depth > lift_ ? LiftRate : SinkRate);
  chassis->SetLocalAngles({0, 0, leaning_});
  chassis->SetLocalPosition(engine::Up * lift_);
  MoveCarWheel();
}

void HoverCar::MoveCarWheel() {
  constexpr float MaxSteeringAngle = 28;  // degrees
  currentWheelRotation_ =
      std::fmod(currentWheelRotation_ +
                    glm::degrees(GetForwardVelocity() / wheelRadius) * engine::Clock::Delta(),
                360.0f);
  for (int i = 0; i < int(wheels.size()); ++i) {
    if (!wheels[i]) continue;
    wheels[i]->SetLocalAngles(
        {currentWheelRotation_, i < steeredWheels ? steering().x * MaxSteeringAngle : 0, 0});
  }
  if (steeringWheel)
    steeringWheel->SetLocalRotation(
        steeringWheelRest_ *
        engine::FromEuler(steeringWheelTurns * steeringWheelMaxAngle * steering().x));
}
