#pragma once

#include "vehicles/air/flying_vehicle.h"

/// A helicopter: it hovers where it is left, tilts into its flight, and sets down softly.
class HeliController : public FlyingVehicle {
 public:
  float forwardSpeed = 13, climbSpeed = 6;      // units a second
  float accelarate = 1.5f;                      // part of the way to them, each second
  float turnSpeed = 75;                         // degrees a second
  float maxPitchAngle = 18, maxRollAngle = 14;  // degrees that it leans
  DESCRIBE(HeliController, FlyingVehicle, forwardSpeed, climbSpeed, accelarate, turnSpeed,
           maxPitchAngle, maxRollAngle)

  std::vector<GameplayActionButton> NeededButtons() const override {
    return {GameplayActionButton::ASCEND_BUTTON, GameplayActionButton::DESCEND_BUTTON};
  }

 protected:
  void Fly(const Steering& wish) override;
  void OnDriver(bool sits) override {
    if (sits) Tell("heli.keys", "Space lifts you up, Control sets you down");
  }
};
