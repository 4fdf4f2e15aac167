#include "vehicles/air/flying_vehicle.h"

#include "engine/core/clock.h"
#include "player/input/mouse_look_controller.h"
#include "player/player.h"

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

Steering FlyingVehicle::ByHisLook(Steering hands) {
  constexpr float Sharp = 25;  // degrees aside at which it turns as quickly as it can
  const float yaw = Owner().Angles().y;
  const float turned = std::remainder(yaw - std::exchange(lastYaw_, yaw), 360.0f);
  if (!isInUse() || !IsAiming()) return hands;
  if (hands.x != 0) {  // he looks along while his hands turn it
    if (auto* look = Player::get()->Owner().GetInChildren<GameUI::MouseLookController>())
      look->Turn({turned, 0});
    return hands;
  }
  const vec3 eyes = Player::get()->Eyes().Forward();
  const float aside = std::remainder(glm::degrees(std::atan2(eyes.x, eyes.z)) - yaw, 360.0f);
  hands.x = std::clamp(aside / Sharp, -1.0f, 1.0f);
  return hands;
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
