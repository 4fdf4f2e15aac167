#pragma once

#include "ports/craftable.h"
#include "worlds/storage/chunk_records.h"

/// Lets the player summon a vehicle from the crafting menu. It goes on the vehicle's template. The
/// player owns the vehicle until it is wrecked: summoning it, digging it up or unloading its chunk
/// doesn't change the inventory count, and it keeps its hit points.
///
///   <recipe name="Helicopter" craftableType="Custom" customCraftableObject="vehicles/Heli/Heli"/>
///   <object name="Heli" template="vehicles/vehicle"> <SaveTransform
///   prefabName="vehicles/Heli/Heli"/>
///     <VehicleCraftable kind="heli"/> ... </object>
class VehicleCraftable : public engine::Component, public ICustomCraftingItem, public Remembered {
 public:
  std::string kind;   // "heli", "plane", "tank" or "ship": part of its text keys and save keys
  float spawnCd = 0;  // the cooldown between two summons, in seconds
  DESCRIBE(VehicleCraftable, engine::Component, kind, spawnCd)
  REQUIRED(kind)

  /// The id of the craftable that summoned this vehicle, or -1 if none did.
  int id() const { return id_; }
  void OnUseAction(int craftableId) override;
  /// Moves the player's vehicle of the template `prefabName` to `position` from anywhere in this
  /// world, or spawns one if there is none, and returns it. Returns null if the template has no
  /// VehicleCraftable.
  static class VehicleController* Bring(const std::string& prefabName, int craftableId,
                                        engine::vec3 position, float yaw);

  /// True if `object` belongs to the vehicle that summoning this craftable would move to the
  /// player.
  bool WouldBring(const engine::Object& object) const;

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  void OnLeave(Leaving how) override;

 private:
  std::string KeyOfHp() const;

  int id_ = -1;
};
