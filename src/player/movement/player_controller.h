#pragma once

#include "player/movement/carried.h"

/// A role of vehicles that the player drives.
class DrivenVehicle {
 public:
  virtual ~DrivenVehicle() = default;
  /// Comes near that place, stays in its land from then on, and the player takes the wheel.
  virtual void BeginAt(engine::vec3 place, float yaw) = 0;
  /// Lets the player out.
  virtual void StopUsing() = 0;
  /// Takes the vehicle away.
  virtual void OnVehicleDestroy() = 0;
};

/// On the player's object: hands the body over to a vehicle, and takes it back.
class PlayerController : public engine::Component {
 public:
  bool showAdPopupOnDeath = false;  // offers a video for going on
  DESCRIBE(PlayerController, engine::Component, showAdPopupOnDeath)

  bool isInVehicle() const { return bool(vehicle_); }
  /// False while that vehicle, or a seat below it, moves the player. With true he gets out beside
  /// it.
  void EnablePlayerVehicleScripts(bool enable, engine::Object* vehicle = nullptr,
                                  const Carried::Manner& manner = {
                                      .turns = true, .looksAhead = true, .hidden = true});
  /// Out of the vehicle, which goes; does nothing on foot.
  void LeaveVehicle();
  /// The world goes, and the player with it.
  void OnWorldReset();

 private:
  Carried::Hold vehicle_;
  engine::Ref<DrivenVehicle> driven_;
};
