#pragma once

#include "player/movement/carried.h"

/// The interface through which the player's code reaches a vehicle. VehicleController implements
/// it.
class DrivenVehicle {
 public:
  virtual ~DrivenVehicle() = default;
  /// Places a new vehicle near `position`, registers it for saving, and seats the player in it.
  virtual void BeginAt(engine::vec3 position, float yaw) = 0;
  /// Lets the player out of the vehicle.
  virtual void StopUsing() = 0;
  /// Removes the vehicle from the world and returns it to the player's inventory.
  virtual void OnVehicleDestroy() = 0;
};

/// Seats the player in a vehicle and lets the player out again. It goes on the player's object.
class PlayerController : public engine::Component {
 public:
  bool showAdPopupOnDeath = false;  // a crashed plane offers a respawn for a rewarded video
  DESCRIBE(PlayerController, engine::Component, showAdPopupOnDeath)

  bool isInVehicle() const { return bool(vehicle_); }
  /// With `enable` false, the player's own movement stops and `vehicle`, which may be a seat in
  /// one, carries the player. With true, the player gets out beside it.
  void EnablePlayerVehicleScripts(bool enable, engine::Object* vehicle = nullptr,
                                  const Carried::Manner& manner = {
                                      .turns = true, .looksAhead = true, .hidden = true});
  /// Lets the player out and returns the vehicle to the inventory. It does nothing on foot.
  void LeaveVehicle();
  /// Lets the player out of any vehicle and destroys the player's object, when the world is
  /// unloaded.
  void OnWorldReset();

 private:
  Carried::Hold vehicle_;
  engine::Ref<DrivenVehicle> driven_;
};
