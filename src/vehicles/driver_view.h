#pragma once

#include <optional>

#include "common/core/claims.h"
#include "engine/bodies/body.h"
#include "player/cameras/free_rotation_follow_camera.h"
#include "player/cameras/smooth_follow_2.h"

/// Steers the player's view while the player drives. By default the view follows the vehicle's
/// heading; the player can look around, and the view swings back soon after. A vehicle can choose
/// an orbit or a chase camera instead. Either moves a helper object, which the player's camera rig
/// copies as far as the terrain allows.
class DriverView {
 public:
  /// The default orbit of tanks and ships.
  static constexpr FreeRotationFollowCamera::CameraConfig BehindVehicle{
      .xAngle = 20, .startYAngle = 0, .cameraManualAngleSpeed = 30, .lookAtOffset = {0, 2, 0}};

  /// Starts an orbit camera around `pivot`, a point in the vehicle's local space.
  void Orbit(engine::Object& vehicle, engine::vec3 pivot,
             const FreeRotationFollowCamera::CameraConfig& config);
  /// Starts a chase camera that looks at `pivot`, a point in the vehicle's local space. The caller
  /// may go on tuning the returned follower.
  SmoothFollow2& Chase(engine::Object& vehicle, engine::vec3 pivot, float distance, float height);
  /// Stops the orbit or chase camera. Call it when the driver gets out.
  void End();

  /// Turns the player's view along with the vehicle or its camera; call it every late frame.
  /// `lookDown` is the pitch of the default view in degrees. While the driver `aims` a weapon, the
  /// view doesn't swing back.
  void Update(const engine::Body& vehicle, float lookDown, bool aims);

 private:
  /// Seconds without look input before the driver's view swings back.
  static constexpr float SwingBackDelay = 1.2f;

  void CreateFollower(engine::Object& vehicle, engine::vec3 pivot);
  void UpdateOrbit(const engine::Object& vehicle);

  float sinceLookInput_ = SwingBackDelay;  // seconds since the player last looked around
  engine::Ref<engine::Object> pivot_, follower_;
  std::optional<FreeRotationFollowCamera> freeCamera_;
  /// Turns normal mouse look off while the orbit camera reads the mouse.
  Common::Claim ownsLookInput_;
  engine::vec2 orbitLook_{0};  // yaw and pitch in degrees that the orbit camera last set
};
