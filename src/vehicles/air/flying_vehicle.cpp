/*
 * Prepares the body for flight, then leaves the forces to the subclass's Fly. Both Drive and an
 * unparked Rest go through FlyOneStep, and the ground measured in OnPhysicsStep answers Height and
 * IsOverWater. Physics steps only store a target rotation for the model; OnFrame does the turning.
 */
#include "vehicles/air/flying_vehicle.h"

#include "engine/core/clock.h"
#include "player/input/mouse_look_controller.h"
#include "player/player.h"

using engine::vec3;

void FlyingVehicle::OnPhysicsStep() {
  // Goes before the base step, so that code run there reads this step's height. An empty, sleeping
  // vehicle keeps its last measurement.
  if (isInUse() || !body().Sleeping()) ground_.Feel(Owner());
  VehicleController::OnPhysicsStep();
}

void FlyingVehicle::FlyOneStep(const Steering& input) {
  body().useGravity = false;
  body().drag = flightDrag;
  LimitSpeed();
  Fly(input);
}

void FlyingVehicle::Rest() {
  constexpr float ParkedHeight = 1.6f, ParkedSpeed = 0.5f, ParkedDrag = 0.1f;
  constexpr float LevelRate = 0.07f;  // the fraction of its tilt that the model loses in each step
  if (body().Sleeping()) return;
  const bool isParked =
      Height() < ParkedHeight && !IsOverWater() && glm::length(body().Velocity()) < ParkedSpeed;
  if (!isParked) return FlyOneStep({});
  // Undoes what FlyOneStep set, so the parked body rests on the ground under its own weight.
  body().useGravity = true;
  body().drag = ParkedDrag;
  TurnModel(engine::NoTurn, LevelRate);
}

void FlyingVehicle::OnDriver(bool sits) {
  thrust_ = 0;
  if (sits)
    follower_ = view().Chase(Owner(), cameraPivot, desiredDistance, cameraHeightByVelocity.At(0));
}

float FlyingVehicle::UpdateFov() {
  const float step = CameraStep();
  if (follower_) follower_->height = cameraHeightByVelocity.At(step);
  return step;
}

Steering FlyingVehicle::SteerTowardsAim(Steering input) {
  constexpr float FullTurnAngle = 25;  // degrees from nose to aim for the full turn rate
  const float yaw = Owner().Angles().y;
  // Runs before the early return to keep lastYaw_ current; otherwise the view would jump when
  // aiming starts. The remainder takes the short way round: from 359 to 1 degrees gives 2, not
  // -358.
  const float turned = std::remainder(yaw - std::exchange(lastYaw_, yaw), 360.0f);
  if (!isInUse() || !IsAiming()) return input;
  if (input.x != 0) {  // while the pilot steers, the view turns with the aircraft
    if (auto* look = Player::get()->Owner().GetInChildren<GameUI::MouseLookController>())
      look->Turn({turned, 0});
    return input;
  }
  const vec3 eyes = Player::get()->Eyes().Forward();
  const float offset = std::remainder(glm::degrees(std::atan2(eyes.x, eyes.z)) - yaw, 360.0f);
  input.x = std::clamp(offset / FullTurnAngle, -1.0f, 1.0f);
  return input;
}

void FlyingVehicle::Stabilize(float fraction) const {
  const engine::quat level = engine::FromEuler({0, Owner().Angles().y, 0});
  Owner().SetRotation(glm::slerp(Owner().Rotation(), level, std::min(fraction, 1.0f)));
}

void FlyingVehicle::OnFrame() {
  constexpr float StepsASecond = 50;
  // The share of the turn still left after this frame, whatever the frame rate. With fraction
  // 0.07, a 0.04 s frame spans two steps and leaves 0.93² ≈ 0.865.
  const float left =
      std::pow(1 - std::min(modelFraction_, 1.0f), engine::Clock::Delta() * StepsASecond);
  model->SetLocalRotation(glm::slerp(model->LocalRotation(), modelTarget_, 1 - left));
}
