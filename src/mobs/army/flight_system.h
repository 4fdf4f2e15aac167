// The flight model of the enemy planes. Their AI flies them on autopilot; without it, they follow
// the controls:
//
//   flight.AutoPilot = false;
//   flight.AxisControl(stick.x, stick.y);      // in every frame
//   if (isOnTheRunway) flight.Landing();       // in every physics step
#pragma once

#include "engine/bodies/body.h"
#include "mobs/army/autopilot.h"

/// Flies a plane, on autopilot or by its controls. Needs a non-kinematic Body on the same object.
class FlightSystem : public engine::Component {
 public:
  bool AutoPilot = false;
  Autopilot autopilot;
  engine::Ref<engine::Object> model;      // the visible plane, which the autopilot tilts
  engine::Ref<engine::Object> propeller;  // the plane's spinning propeller; may be null

  // Manual flight. The plane flies at Speed plus an extra speed, which rests at Speed, too.
  /// The plane's base speed, and the limit of its extra speed on top of that, in units per second.
  float Speed = 50, SpeedMax = 60;
  float AccelerationSpeed = 0.5f;  // the fraction of the way to SpeedMax that is gained a second
  float SpeedTakeoff = 40;  // below twice this speed the nose drops, and gravity pulls the plane
  float SpeedPitch = 2, SpeedRoll = 3, SpeedYaw = 1;  // degrees per physics step at an input of 1
  engine::vec2 LimitAxisControl{2, 1};                // the largest inputs for roll and pitch
  /// True levels the plane on the axes for which FixedX, FixedY or FixedZ is set.
  bool SimpleControl = false;
  bool FixedX = false, FixedY = false, FixedZ = false;
  float yMul = 5;  // the fraction of the yaw rate that is lost in a second
  DESCRIBE(FlightSystem, engine::Component, AutoPilot, autopilot, model, propeller, Speed, SpeedMax,
           AccelerationSpeed, SpeedTakeoff, SpeedPitch, SpeedRoll, SpeedYaw, LimitAxisControl,
           SimpleControl, FixedX, FixedY, FixedZ, yMul)
  REQUIRED(model)

  /// Sets the stick input until the next call: positive `x` rolls to the right, and positive `y`
  /// dives.
  void AxisControl(float x, float y);
  /// Applies one frame of rudder input: positive `x` yaws to the right.
  void TurnControl(float x);
  /// Accelerates for one frame if `delta` is positive. While the last `delta` was below 1, the
  /// plane slowly returns to its cruise speed.
  void SpeedUp(float delta = 1);
  /// For the next physics step, levels the plane, slows it down and switches its gravity off.
  void Landing() { isLanding_ = true; }
  /// The plane's forward speed in manual flight, in units per second.
  float VelocitySpeed() const { return velocitySpeed_; }
  engine::vec3 Nose() const { return model->Forward(); }

  /// Limits the pitch of `rotation` to 30 degrees up and down.
  static engine::quat ConstraintRotation(engine::quat rotation);
  /// The angle from `a` to `b` in degrees; negative if their cross product points against `normal`.
  static float SignedAngleBetween(engine::vec3 a, engine::vec3 b, engine::vec3 normal);

  void OnStart() override;
  void OnPhysicsStep() override;
  void OnFrame() override;

 private:
  void TurnByControls(float seconds);
  void MoveAlongNose(float seconds);
  void UpdateSpeed(float seconds);
  /// The plane's lift: 0 at rest, rising to 1 at twice the takeoff speed and above.
  float Lift() const { return engine::Clamp01(velocitySpeed_ / (2 * SpeedTakeoff)); }

  engine::Ref<engine::Body> body_;
  engine::quat mainRot_ = engine::NoTurn;  // the rotation that the controls ask for
  float roll_ = 0, pitch_ = 0, yaw_ = 0;   // the plane's turn rates in degrees per physics step
  float moveSpeed_ = 0;                    // the extra speed on top of Speed, in units per second
  float velocitySpeed_ = 0;
  float speedDelta_ = 0;       // the last argument of SpeedUp, but at least 0
  float gravityVelocity_ = 0;  // the vertical velocity from gravity, never positive
  bool isLanding_ = false;
};
