#pragma once

#include "vehicles/air/flying_vehicle.h"

/// A helicopter. The ascend and descend buttons build up vertical thrust, which fades when they are
/// released, so it hovers. The stick pushes it forwards or back and turns it. It lands softly by
/// itself and never sinks into water.
class HeliController : public FlyingVehicle {
 public:
  float accelarate = 200;     // thrust gained per second while ascend or descend is held
  float forwardSpeed = 1000;  // forward force at full stick, before scaling by the timestep
  float turnSpeed = 500;      // turning torque at full stick, before scaling by the timestep
  float maxPitchAngle = 30;   // degrees that the model pitches at full forward stick
  float maxRollAngle = 45;    // degrees that the model turns its nose at full sideways stick
  float bankAngle = 0;        // degrees that the model banks at full sideways stick
  /// The fraction of the way to their target rotations that model and body turn in each physics
  /// step. At 1 or more they turn at once.
  float modelRotationSpeed = 10;
  /// The maximum change per second of the camera's field-of-view widening, which runs from 0 to 1.
  float fovChangeRate = 2;
  DESCRIBE(HeliController, FlyingVehicle, accelarate, forwardSpeed, turnSpeed, maxPitchAngle,
           maxRollAngle, bankAngle, modelRotationSpeed, fovChangeRate)

 protected:
  /// Unlike a vehicle on wheels, it needs no level ground, but room for its rotor and to take off.
  std::optional<engine::vec3> RoomInTerrainNear(engine::vec3 position) const override;
  void Fly(const Steering& input) override;
  float CameraStep() override;
  void OnDriver(bool sits) override;

 private:
  bool isOnGround() const { return Height() < groundDistanceCheck && !IsOverWater(); }
  Steering Assisted(Steering input);
  float SafeThrust(float thrust, bool ascends) const;
  void FakeHeliRotation(const Steering& input);
  std::optional<engine::vec3> TouchedPoint() const;

  /// The camera's field-of-view widening, 0..1; follows the forward stick.
  float currentFovStep_ = 0;
};
