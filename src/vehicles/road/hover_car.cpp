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
  // While the stick is nearer to its middle than this, the wheels keep the car straight, so that a
  // block that hits a corner of the car doesn't turn it.
  constexpr float Straight = 0.1f;
  const int carried = HoverForce{hoverForce, hoverDamping, LookAhead}.Lift(body(), hoverPoints);
  body().frozenRotation.y = carried && std::abs(steering().x) < Straight;
  const bool isOnWater = std::ranges::any_of(hoverPoints, &HoverPoint::onWater);
  body().drag = !carried ? AirDrag : isOnWater ? waterDrag : groundedDrag;
  if (!carried) body().AddForce(-engine::Up * gravity, engine::ForceMode::Acceleration);
  Accelerate(carried ? 1 : AirGrip);
  KeepUpright(carried);
}

/// Keeps a parked car upright, and afloat in water.
void HoverCar::Rest() {
  constexpr float Draught = 1.5f;  // how far the car sinks into water, in units below its origin
  body().frozenRotation.y = false;
  KeepUpright(true);
  const auto below =
      Dunmarl::Engine::PositionToVoxelInfo(Owner().Position() - engine::Up * Draught);
  if (!below || below.GetVoxel() != Dunmarl::Engine::usefulIDs.waterBlockID) return;
  HoverForce{hoverForce, hoverDamping}.Lift(body(), hoverPoints);
  body().drag = waterDrag;
}

void HoverCar::Accelerate(float grip) {
  constexpr float DeadZone = 0.1f;
  const float stick = steering().y, forwardSpeed = GetForwardVelocity();
  if (std::abs(stick) > DeadZone)
    body().AddForce(Owner().Forward() * stick * grip *
                    (stick > 0 ? forwardAcceleration : reverseAcceleration));
  const float turnValue = std::abs(forwardSpeed) > turringMinimum ? steering().x : 0;
  Turn((forwardSpeed < 0 ? -turnValue : turnValue) * grip);
  const vec3 velocity = body().Velocity();
  const float speed = glm::length(velocity);
  if (speed < 0.01f || grip < 1) return;
  const float slip = glm::degrees(std::acos(std::min(std::abs(forwardSpeed) / speed, 1.0f)));
  body().SetVelocity(velocity * dumpValueByVelocityAngle.At(slip));
  LimitSpeed();
}

void HoverCar::Turn(float turnValue) { body().AddOwnTorque(engine::Up * turnStrength * turnValue); }

/// Rights the car in the air and while it is driven up something steep, such as a trunk. Puts it
/// back on its wheels when it lies on its side or roof.
void HoverCar::KeepUpright(bool grounded) {
  // How strongly the car turns upright in the air, and when steep, in radians a second².
  constexpr float Righting = 6, SteepRighting = 50;
  constexpr float SteepUp = 0.77f;  // the up axis of a steep car, at 40 degrees, points up less
  constexpr float LyingUp = 0.5f;   // the up axis of a lying car points up less than this
  constexpr float LyingTime = 1;    // seconds until the car is put upright
  const vec3 up = Owner().Up();
  const bool steep = isInUse() && up.y < SteepUp;
  if (steep || !grounded)
    body().AddTorque(glm::cross(up, engine::Up) * (steep ? SteepRighting : Righting),
                     engine::ForceMode::Acceleration);
  lying_ = up.y < LyingUp ? lying_ + engine::Clock::PhysicsDelta() : 0;
  if (lying_ < LyingTime) return;
  lying_ = 0;
  Owner().SetPosition(Owner().Position() + engine::Up);
  Owner().SetAngles({0, Owner().Angles().y, 0});
  body().SetAngularVelocity(vec3(0));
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
