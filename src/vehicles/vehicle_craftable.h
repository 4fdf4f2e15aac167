#pragma once

#include "ports/craftable.h"
#include "worlds/storage/chunk_records.h"

/// On the template of a vehicle that the player calls from the menu of things to make. He has it as
/// long as it isn't wrecked, wherever it stands: so calling it, digging it up and leaving its land
/// don't change how many he has, and it comes with the hit points it had.
///
///   <recipe name="Helicopter" craftableType="Custom" customCraftableObject="vehicles/Heli/Heli"/>
///   <object name="Heli" template="vehicles/vehicle"> <SaveTransform
///   prefabName="vehicles/Heli/Heli"/>
///     <VehicleCraftable kind="heli"/> ... </object>
class VehicleCraftable : public engine::Component, public ICustomCraftingItem, public Remembered {
 public:
  std::string kind;   // "heli", "plane", "tank", "ship": its texts and records are called so
  float spawnCd = 0;  // seconds until it can be called again
  DESCRIBE(VehicleCraftable, engine::Component, kind, spawnCd)
  REQUIRED(kind)

  /// The craftable's; -1 while it is only a template.
  int id() const { return id_; }
  void OnUseAction(int craftableId) override;
  /// The player's own one comes to that place from wherever it is in this world, or else a new one.
  static class VehicleController* Bring(const std::string& prefabName, int craftableId,
                                        engine::vec3 place, float yaw);

  /// Whether `part` belongs to the vehicle that calling this craftable would move to the player.
  bool WouldBring(const engine::Object& part) const;

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  void OnLeave(Leaving how) override;

 private:
  std::string KeyOfHp() const;

  int id_ = -1;
};
