#include "vehicles/road/hover_car.h"

#include "engine/core/clock.h"
#include "voxel/core/engine.h"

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

void HoverCar::OnFrame() {
  constexpr float Rate = 6, Upright = 0.01f;  // parts a second; degrees
  if (!isInUse() && std::abs(leaning_) < Upright) return;
  const float wanted = isInUse() ? -Leans() * lean : 0;
  leaning_ += (wanted - leaning_) * (1 - std::exp(-Rate * engine::Clock::Delta()));
  chassis->SetLocalAngles({0, 0, leaning_});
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
