#include "vehicles/air/heli_controller.h"

#include "common/scene/camera_handle.h"
#include "engine/bodies/physics.h"
#include "engine/core/clock.h"
#include "player/input/player_input_info.h"
#include "screens/play/key_hint.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(HeliController)

using engine::vec3;

std::optional<vec3> HeliController::RoomInTerrainNear(vec3 position) const {
  return Dunmarl::Standing::Nearest(
      position, {.width = 5, .height = 8, .element = Dunmarl::Standing::Element::Air});
}

void HeliController::OnDriver(bool sits) {
  FlyingVehicle::OnDriver(sits);
  if (sits) ShowKeyHint("heli.keys", "Space lifts you up, Control sets you down");
}

void HeliController::Fly(const Steering& pilot) {
  const Steering input = Assisted(pilot);
  const float seconds = engine::Clock::PhysicsDelta();
  thrust_ += float(input.isAscendHold - input.isDescendHold) * seconds * accelarate;
  thrust_ = SafeThrust(thrust_, input.isAscendHold);
  const float pitch = input.y < 0 ? input.y / 2 : input.y;
  body().AddForce(engine::Up * thrust_ + Owner().Forward() * pitch * forwardSpeed * seconds);
  body().AddTorque(engine::Up * input.x * turnSpeed * seconds);
  thrust_ *= dumpValue;
  FakeHeliRotation(input);
  Stabilize(modelRotationSpeed);
}

// Pilot assists

/// Changes the pilot's input. Without a pilot the helicopter descends. On the ground it doesn't
/// slide, and takes off when the pilot pushes the stick forwards.
Steering HeliController::Assisted(Steering input) {
  input = SteerTowardsAim(input);
  if (!isInUse()) input.isDescendHold = true;
  if (isOnGround()) return {.isAscendHold = input.isAscendHold || input.y > 0};
  return input;
}

/// Limits the thrust, so that the helicopter lands softly, stays above water and doesn't rise above
/// the ceiling.
float HeliController::SafeThrust(float thrust, bool ascends) const {
  // The helicopter lands with TouchDown units a second, and stays OverWater units above water.
  constexpr float TouchDown = 0.6f, OverWater = 0.4f;
  if (isOnGround() && !ascends) return ThrustFor(-TouchDown / 2);
  if (Owner().Position().y > Ceiling) thrust = std::min(thrust, 0.0f);
  const float height = Height() - groundDistanceCheck;
  return std::max(thrust, ThrustFor(IsOverWater() ? OverWater - height : -TouchDown - height));
}

// Model and camera

void HeliController::FakeHeliRotation(const Steering& input) {
  const auto touched = input.x == 0 && input.y == 0 ? TouchedPoint() : std::nullopt;
  TurnModel(touched ? engine::LookRotation(Owner().ToLocal(*touched))
                    : engine::FromEuler(
                          {input.y * maxPitchAngle, input.x * maxRollAngle, -input.x * bankAngle}),
            modelRotationSpeed);
}

/// Returns the point of the world under a finger on the play area, unless it is on the helicopter.
std::optional<vec3> HeliController::TouchedPoint() const {
  using namespace engine;
  using Gameplay::PlayerInputInfo;
  const auto* screen = States::GameplayStateConnector::Current();
  const Camera* camera = CameraHandle::Main();
  if (!isInUse() || !screen || !camera || Input::MouseCaptured()) return std::nullopt;
  PlayerInputInfo::inputArea = screen->rotateButton;
  const auto touch = PlayerInputInfo::inputInfo();
  if (!touch.TouchDetected()) return std::nullopt;
  const auto ray = camera->RayThrough(touch.position);
  const auto hit =
      Physics::Ray(ray.origin, ray.direction, 10000, {Layer::RaycastDefault, Triggers::Ignored});
  if (!hit || hit->object->GetInParents<HeliController>() == this) return std::nullopt;
  return hit->point;
}

float HeliController::CameraStep() {
  constexpr float MinChange = 0.05f;
  const float missing = steering().y - currentFovStep_;
  const float maxStep = fovChangeRate * engine::Clock::Delta();
  if (std::abs(missing) > MinChange) currentFovStep_ += std::clamp(missing, -maxStep, maxStep);
  return currentFovStep_ = engine::Clamp01(currentFovStep_);
}
