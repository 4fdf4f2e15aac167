#pragma once

#include "vehicles/water/boat.h"

/// A boat with broadside cannons and an orbit camera. The cannons are Turrets, and a TankCannon
/// fires those that can face the player's aim. At zero hit points the ship sinks, which kills a
/// player who is aboard.
class Ship : public Boat {
 public:
  /// The template of the effect spawned when the ship sinks.
  std::string sinksWith = "effects/ship-sinks";
  FreeRotationFollowCamera::CameraConfig cameraConfig = DriverView::BehindVehicle;
  DESCRIBE(Ship, Boat, sinksWith, cameraConfig)

  void OnLeave(Leaving how) override;

 protected:
  void OnDriver(bool sits) override;

 private:
  bool hasShownHint_ = false;  // true once the hint about the ship's controls was shown
};
