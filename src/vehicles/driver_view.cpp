#include "vehicles/driver_view.h"

#include "engine/core/clock.h"
#include "player/cameras/camera_3rd_person.h"
#include "player/input/input_touch_pad.h"
#include "player/input/mouse_look_controller.h"
#include "player/player.h"

using engine::vec2, engine::vec3;

namespace {
template <class T>
T* OnThePlayer() {
  return Player::get() ? Player::get()->Owner().GetInChildren<T>() : nullptr;
}

/// Returns yaw and pitch of the object in degrees; positive pitch looks up.
vec2 AnglesOf(const engine::Object& object) {
  const vec3 forward = object.Forward();
  return glm::degrees(
      vec2(std::atan2(forward.x, forward.z), std::asin(std::clamp(forward.y, -1.0f, 1.0f))));
}

vec2 TurnBetween(vec2 from, vec2 to) {
  return {std::remainder(to.x - from.x, 360.0f), to.y - from.y};
}

/// Turns the player's view. The third-person camera swings around his eyes with it, but not into
/// the ground or the water.
void TurnLookTowards(vec2 angles, float fraction) {
  auto* look = OnThePlayer<GameUI::MouseLookController>();
  auto* rig = OnThePlayer<Camera3rdPerson>();
  if (!look || !rig) return;
  const vec3 camera = rig->Owner().Position();
  look->Turn(TurnBetween(AnglesOf(look->Owner()), angles) * fraction);
  if (!rig->HasRoom()) rig->Owner().SetPosition(camera);
}
}  // namespace

void DriverView::CreateFollower(engine::Object& vehicle, vec3 pivot) {
  pivot_ = engine::CreateObject("camera pivot", &vehicle);
  pivot_->SetLocalPosition(pivot);
  follower_ = engine::CreateObject("camera follower");
  if (auto* rig = OnThePlayer<Camera3rdPerson>()) rig->cameraFollower = follower_;
}

void DriverView::Orbit(engine::Object& vehicle, vec3 pivot,
                       const FreeRotationFollowCamera::CameraConfig& config) {
  CreateFollower(vehicle, pivot);
  freeCamera_.emplace(config, *pivot_, *follower_);
  if (auto* look = OnThePlayer<GameUI::MouseLookController>())
    ownsLookInput_ = Common::Claim(look->resting);
  TurnLookTowards(orbitLook_ = AnglesOf(*follower_), 1);
}

SmoothFollow2& DriverView::Chase(engine::Object& vehicle, vec3 pivot, float distance,
                                 float height) {
  CreateFollower(vehicle, pivot);
  follower_->SetPosition(pivot_->ToWorld({0, height, -distance}));
  follower_->LookAt(pivot_->Position());
  auto& chase = follower_->Add<SmoothFollow2>();
  chase.target = pivot_;
  chase.distance = distance;
  chase.height = height;
  chase.damping = 10;
  chase.rotationDamping = 20;
  return chase;
}

void DriverView::End() {
  freeCamera_.reset();
  ownsLookInput_.Release();
  engine::Destroy(pivot_);
  engine::Destroy(follower_);
  sinceLookInput_ = SwingBackDelay;
}

void DriverView::Update(const engine::Body& vehicle, float lookDown, bool aims) {
  constexpr float MinSpeed = 1;         // units a second; a slower vehicle leaves the view alone
  constexpr float LookIntoBend = 0.3f;  // seconds by which the view turns ahead of the vehicle
  if (freeCamera_) return UpdateOrbit(vehicle.Owner());
  const bool turned = InputTouchPad::Value() != vec2(0);
  sinceLookInput_ = turned ? 0 : sinceLookInput_ + engine::Clock::Delta();
  if (aims || sinceLookInput_ < SwingBackDelay) return;
  auto fraction = [](float rate) { return 1 - std::exp(-rate * engine::Clock::Delta()); };
  if (follower_) return TurnLookTowards(AnglesOf(*follower_), fraction(8));
  if (glm::length(vehicle.Velocity()) < MinSpeed) return;
  const vec2 heading = AnglesOf(vehicle.Owner());
  const float bend = glm::degrees(vehicle.AngularVelocity().y) * LookIntoBend;
  TurnLookTowards({heading.x + bend, heading.y / 2 - lookDown}, fraction(4));
}

void DriverView::UpdateOrbit(const engine::Object& vehicle) {
  const auto* look = OnThePlayer<GameUI::MouseLookController>();
  if (!look) return;
  pivot_->SetAngles({0, vehicle.Angles().y, 0});  // without pitch and roll, so bumps don't shake it
  // Other code, such as the aiming stick's, may have turned the player's view. The orbiting camera
  // turns by the same angle.
  freeCamera_->Turn(TurnBetween(orbitLook_, AnglesOf(look->Owner())));
  freeCamera_->Update();
  TurnLookTowards(AnglesOf(*follower_), 1);
  orbitLook_ = AnglesOf(look->Owner());
}
