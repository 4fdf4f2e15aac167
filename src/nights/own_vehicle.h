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

  /// `recipe` is the vehicle's craftable. If it is null there is no vehicle, and the member
  /// functions do nothing.
  explicit OwnVehicle(const Craftable* recipe) : recipe_(recipe) {}

  /// The vehicle's hit points: 0 if the player doesn't own it, and FullHealth if it isn't in the
  /// loaded chunks.
  float HitPoints() const;
  /// Adds the vehicle to the player's inventory unless it is there.
  void AddToInventory() const;
  /// Moves the vehicle to `position`, or spawns it there, with `hitPoints` and facing `yaw`
  /// degrees. It gets at least half of its full hit points, because nobody could win a fight in a
  /// wreck, however often he retries it. Returns null if there is no vehicle or it couldn't be
  /// brought.
  VehicleController* Bring(engine::vec3 position, float yaw, float hitPoints) const;

 private:
  bool IsOwned() const;
  std::string PrefabName() const;

  const Craftable* recipe_;
};

}  // namespace Gameplay
