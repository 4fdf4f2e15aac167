#include "vehicles/air/flying_vehicle.h"

#include "engine/core/clock.h"

using engine::vec3;

void FlyingVehicle::OnPhysicsStep() {
  if (isInUse() || !body().Sleeping()) ground_.Feel(Owner());
  VehicleController::OnPhysicsStep();
}

void FlyingVehicle::Rest() {
  constexpr float Parked = 1.6f, Slow = 0.5f;
  if (body().Sleeping()) return;
  const bool stands =
      Height() < Parked && !ground_.onWater && glm::length(body().Velocity()) < Slow;
  if (!stands) return Fly({});
  Lean(0, 0);
}

void FlyingVehicle::Turn(float pitch, float yawRate) {
  constexpr float Towards = 2.5f, Firmness = 9;  // parts a second
  const vec3 ahead = Owner().Forward(), up = Owner().Up();
  const vec3 level = engine::Normalized({ahead.x, 0, ahead.z});
  const vec3 aside = glm::cross(engine::Up, level);
  const float slope = -glm::radians(pitch);
  const vec3 wished = level * std::cos(slope) + engine::Up * std::sin(slope);
  const vec3 wishedUp = glm::cross(wished, aside);
  const vec3 turn = (glm::cross(ahead, wished) + glm::cross(up, wishedUp)) * Towards +
                    engine::Up * glm::radians(yawRate);
  body().AddTorque((turn - body().AngularVelocity()) * Firmness, engine::ForceMode::Acceleration);
}

void FlyingVehicle::OnFrame() {
  leans_ += (leaning_ - leans_) * (1 - std::exp(-3.5f * engine::Clock::Delta()));
  model->SetLocalAngles(leans_);
}
