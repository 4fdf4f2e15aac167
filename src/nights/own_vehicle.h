#pragma once

#include "ports/craftable.h"

class VehicleController;

namespace Gameplay {

/// The vehicle that an edition gives to the player, such as the army's tank. The player owns it as
/// an item in the inventory until it is wrecked, and it may stand anywhere in the world.
class OwnVehicle {
 public:
  /// A number of hit points that stands for the vehicle's maximum.
  static constexpr float FullHealth = 1e6f;

  /// With a null recipe there is no vehicle, and the functions do nothing.
  explicit OwnVehicle(const Craftable* recipe) : recipe_(recipe) {}

  /// 0 if the player doesn't own it; FullHealth if it stands outside the loaded chunks.
  float HitPoints() const;
  /// Adds it to the inventory unless it is there.
  void AddToInventory() const;
  /// Moves it to `place`, or spawns it there, with `hitPoints`. May return null.
  VehicleController* Bring(engine::vec3 place, float yaw, float hitPoints) const;

 private:
  bool IsOwned() const;
  std::string PrefabName() const;

  const Craftable* recipe_;
};

}  // namespace Gameplay
