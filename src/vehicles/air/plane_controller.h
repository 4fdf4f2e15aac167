#pragma once

#include "common/scene/collision_detector.h"
#include "vehicles/air/flying_vehicle.h"

/// A plane. Thrust builds up while the thrust button is held, speed gives lift, and the stick gives
/// torque. Near the ground or an obstacle it floats on hover points instead of falling. The pilot's
/// input passes through the assists in plane_assists.cpp first, which take off, glide, avoid hills
/// and free a stuck plane. After a crash the pilot is offered a respawn in the air.
class PlaneController : public FlyingVehicle, public ICollisionReceiver {
 public:
  float accelarate = 20;      // thrust gained per second while the thrust button is held
  float maximalThrust = 200;  // the cap of the thrust force
  /// The torque at full stick, before it is multiplied by the physics timestep.
  float pitchSpeed = 100, yawSpeed = 100;
  float liftFactor = 0.1f;  // upward force per unit of forward speed
  float gravityPower = 1;   // the plane's downward acceleration in free flight
  /// Degrees per physics step by which the plane rolls back to level.
  float returnToZeroAngle = 0.3f;
  bool invertControls = false;  // the forward stick climbs instead of diving

  float obstacleUpCheck = 1.5f, obstacleForwardCheck = 1.5f;  // lengths of the obstacle rays
  float goBackPower = 200;           // backward force on the ground in front of an obstacle
  bool ignoreRaycastChecks = false;  // if true, the plane never floats on its hover points
  /// The plane's suspension points: two at the front, then two at the tail.
  std::vector<HoverPoint> hoverPoints;
  float hoverForce = 3000, hoverDamping = 300;  // the hover points' spring force and damping
  float gravityForce = 500;  // downward force at each hover point that finds no ground

  float maxAngle = 30;       // the greatest visual roll of the plane's model, in degrees
  float angleDumpValue = 5;  // physics steps that the plane's model needs to roll to `maxAngle`
  float epsilon = 0.7f;  // the plane's model snaps level when its roll is below this many degrees
  /// If true, the plane's model rolls back to level when the stick is released.
  bool analogStick = true;
  /// The plane's squared speed at which the camera is widest and highest.
  float maximumVelocity = 200;
  /// Objects that are shown only while the plane has a pilot.
  std::vector<engine::Ref<engine::Object>> gameobjectsToDisableWhileStopped;

  /// If false, losing all hit points is a crash and doesn't wreck the plane.
  bool canBeDestroyed = true;
  float crashSpeed = 0;  // a collision is a crash if it changes the velocity by at least this much
  DESCRIBE(PlaneController, FlyingVehicle, accelarate, maximalThrust, pitchSpeed, yawSpeed,
           liftFactor, gravityPower, returnToZeroAngle, invertControls, obstacleUpCheck,
           obstacleForwardCheck, goBackPower, ignoreRaycastChecks, hoverPoints, hoverForce,
           hoverDamping, gravityForce, maxAngle, angleDumpValue, epsilon, analogStick,
           maximumVelocity, gameobjectsToDisableWhileStopped, canBeDestroyed, crashSpeed)
  REQUIRED(hoverPoints)

  void OnCreated() override;
  /// Treats a collision that is hard enough (`crashSpeed`) as a crash: the pilot sees hit effects,
  /// and is offered a respawn in games that have such offers. A CollisionDetector calls it.
  void OnCollision(engine::Object& other) override;

 protected:
  void Fly(const Steering& pilot) override;
  float CameraStep() override;
  void OnDriver(bool sits) override;
  Quests::Way TravelsBy() const override { return Quests::Way::FLYING; }

 private:
  bool isOnGround() const { return Height() < groundDistanceCheck; }
  bool ObstacleAlong(engine::vec3 direction, float length) const;
  void Hover(float pitchInput);
  void LevelBodyRoll() const;
  void FakePlaneRotation(float stickX);
  void ShowRunningObjects(bool running) const;

  // Pilot assists
  Steering Assisted(const Steering& pilot);
  Steering AvoidHills(Steering input) const;
  bool HillAhead(float degreesRight) const;
  Steering PitchTowardsAim(Steering input) const;
  float TargetPitch(const Steering& input) const;
  bool Taxi(const Steering& input);
  void RiseOverLedge() const;
  bool BackOffWhenStuck(const Steering& input);

  // Crashes
  bool OfferToTryAgain();
  void OnHitPointsGone();
  void Respawn();
  void GiveUp();

  /// The roll of the plane's model before easing, in degrees up to `maxAngle` either way.
  float currentAngleValue_ = 0;
  float stuckSeconds_ = 0, backOffSecondsLeft_ = 0;
  bool offerIsOpen_ = false;
  engine::vec3 lastVelocity_{0};  // the body's velocity before the last physics step
};
