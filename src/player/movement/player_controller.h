#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"

/// A role of vehicles: the player's object is a child of the one it drives.
class DrivenVehicle {
 public:
  virtual ~DrivenVehicle() = default;
  /// Lets the player out.
  virtual void StopUsing() = 0;
  /// Takes the vehicle away.
  virtual void Dispose() = 0;
};

/// On the player's object: hands the body over to a vehicle, and takes it back.
class PlayerController : public engine::Component {
 public:
  bool isInVehicle = false;         // set by the vehicle
  bool showAdPopupOnDeath = false;  // offers a video for going on
  DESCRIBE(PlayerController, engine::Component, isInVehicle, showAdPopupOnDeath)

  /// False while a vehicle moves and hides the player.
  void EnablePlayerVehicleScripts(bool enable);
  /// Out of the vehicle, which goes; does nothing on foot.
  void LeaveVehicle();
  /// The world begins anew: the player goes, with the vehicle it sits in.
  void OnWorldReset();

 private:
  Common::Claim look_, body_, hidden_;  // for the vehicle
};
