#pragma once

#include "vehicles/water/boat.h"

/// A boat with cannons along its sides: Turrets, and a TankCannon that fires those which can turn
/// to where the player looks. Beaten, it sinks, and leaves its crew in the water.
class Ship : public Boat {
 public:
  std::string sinksWith = "effects/ship-sinks";
  FreeRotationFollowCamera::CameraConfig cameraConfig = DriverView::BehindVehicle;
  DESCRIBE(Ship, Boat, sinksWith, cameraConfig)

  void OnLeave(Leaving how) override;

 protected:
  void OnDriver(bool sits) override;

 private:
  bool hasTold_ = false;
};
