#include "vehicles/road/hover_car.h"

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(HoverCar)

using engine::vec3;

void HoverCar::OnCreated() {
  VehicleController::OnCreated();
  if (steeringWheel) wheelAtRest_ = steeringWheel->LocalRotation();
}

void HoverCar::Drive() {
  constexpr float InTheAir = 0.01f, AirDrag = 0.1f;
  const int carried = HoverForce{hoverForce, hoverDamping}.Lift(body(), hoverPoints);
  const bool swims = std::ranges::any_of(hoverPoints, &HoverPoint::onWater);
  body().drag = !carried ? AirDrag : swims ? waterDrag : groundedDrag;
  if (!carried) body().AddForce(-engine::Up * gravity, engine::ForceMode::Acceleration);
  Push(carried ? 1 : InTheAir);
  KeepUpright(carried);
}

/// A parked car gets back on its wheels, too, and floats in water.
void HoverCar::Rest() {
  constexpr float Draught = 1.5f;  // below the origin
  KeepUpright(true);
  const auto below =
      Dunmarl::Engine::PositionToVoxelInfo(Owner().Position() - engine::Up * Draught);
  if (!below || below.GetVoxel() != Dunmarl::Engine::usefulIDs.waterBlockID) return;
  HoverForce{hoverForce, hoverDamping}.Lift(body(), hoverPoints);
  body().drag = waterDrag;
}

void HoverCar::Push(float grip) {
  constexpr float DeadZone = 0.1f;
  const float wish = steering().y, ahead = GetForwardVelocity();
  if (std::abs(wish) > DeadZone)
    body().AddForce(Owner().Forward() * wish * grip *
                    (wish > 0 ? forwardAcceleration : reverseAcceleration));
  const float turnValue = std::abs(ahead) > turringMinimum ? steering().x : 0;
  Turn((ahead < 0 ? -turnValue : turnValue) * grip);
  const vec3 velocity = body().Velocity();
  const float speed = glm::length(velocity);
  if (speed < 0.01f || grip < 1) return;
  const float slip = glm::degrees(std::acos(std::min(std::abs(ahead) / speed, 1.0f)));
  body().SetVelocity(velocity * dumpValueByVelocityAngle.At(slip));
  LimitSpeed();
}

void HoverCar::Turn(float turnValue) { body().AddOwnTorque(engine::Up * turnStrength * turnValue); }

/// It lands on its wheels, and gets up from its side.
void HoverCar::KeepUpright(bool grounded) {
  constexpr float Righting = 6, Lying = 0.5f, Patience = 1;  // radians a second²; of up; seconds
  const vec3 up = Owner().Up();
  if (!grounded)
    body().AddTorque(glm::cross(up, engine::Up) * Righting, engine::ForceMode::Acceleration);
  lying_ = up.y < Lying ? lying_ + engine::Clock::PhysicsDelta() : 0;
  if (lying_ < Patience) return;
  lying_ = 0;
  Owner().SetPosition(Owner().Position() + engine::Up);
  Owner().SetAngles({0, Owner().Angles().y, 0});
  body().SetAngularVelocity(vec3(0));
}

float HoverCar::Leans() const {
  return std::clamp(body().AngularVelocity().y * GetForwardVelocity() / 15, -1.0f, 1.0f);
}

/// Returns how deep steps reach into the visible body. The springs feel only the ground at the
/// corners, and are too slow for a flight of steps.
float HoverCar::SunkInSteps() const {
  constexpr float Floor = 0.5f, Wall = 1.2f, Precision = 0.1f;  // units
  const auto* body = colliderStatic
                         ? colliderStatic->GetInChildren<engine::BoxCollider>(engine::Search::All)
                         : nullptr;
  if (!body) return 0;
  float deepest = 0;
  for (const float x : {-0.35f, 0.0f, 0.35f})
    for (const float z : {-0.45f, -0.2f, 0.0f, 0.2f, 0.45f}) {
      const vec3 place =
          Owner().ToWorld(body->center + body->size * vec3(x, -0.5f, z)) + Floor * Owner().Up();
      float depth = 0;
      while (depth < Wall && Dunmarl::Standing::IsSolid(place + depth * engine::Up))
        depth += Precision;
      if (depth < Wall) deepest = std::max(deepest, depth);
    }
  return deepest;
}

void HoverCar::OnFrame() {
  constexpr float LeansBy = 6, RisesBy = 8, SinksBy = 2;  // parts a second
  constexpr float Slight = 0.01f;                         // degrees and units
  if (!isInUse() && std::abs(leaning_) < Slight && lift_ < Slight) return;
  auto part = [](float rate) { return 1 - std::exp(-rate * engine::Clock::Delta()); };
  leaning_ += ((isInUse() ? -Leans() * lean : 0) - leaning_) * part(LeansBy);
  const float sunk = isInUse() ? SunkInSteps() : 0;
  lift_ += (sunk - lift_) * part(sunk > lift_ ? RisesBy : SinksBy);
  chassis->SetLocalAngles({0, 0, leaning_});
  chassis->SetLocalPosition(engine::Up * lift_);
  MoveCarWheel();
}

void HoverCar::MoveCarWheel() {
  constexpr float Steered = 28;  // degrees
  currentWheelRotation_ =
      std::fmod(currentWheelRotation_ +
                    glm::degrees(GetForwardVelocity() / wheelRadius) * engine::Clock::Delta(),
                360.0f);
  for (int i = 0; i < int(wheels.size()); ++i) {
    if (!wheels[i]) continue;
    wheels[i]->SetLocalAngles(
        {currentWheelRotation_, i < steeredWheels ? steering().x * Steered : 0, 0});
  }
  if (steeringWheel)
    steeringWheel->SetLocalRotation(
        wheelAtRest_ *
        engine::FromEuler(steeringWheelTurns * steeringWheelMaxAngle * steering().x));
}
