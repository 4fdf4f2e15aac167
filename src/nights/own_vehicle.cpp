/*
 * Finds the player's vehicle from its recipe: the inventory tells whether he owns it, and the
 * prefab name of the recipe's object identifies it among the loaded vehicles. Nothing is cached,
 * so each call sees the present state.
 */
#include "nights/own_vehicle.h"

#include "combat/health.h"
#include "player/inventory/player_data.h"
#include "vehicles/vehicle_controller.h"
#include "vehicles/vehicle_craftable.h"

namespace Gameplay {

bool OwnVehicle::IsOwned() const {
  return recipe_ && PlayerData::get().playerItems.GetCraftableCount(recipe_->id) > 0;
}

std::string OwnVehicle::PrefabName() const {
  const auto* stored = recipe_ && recipe_->customCraftableObject
                           ? recipe_->customCraftableObject->Get<STController>()
                           : nullptr;
  return stored ? stored->PrefabName() : "";
}

float OwnVehicle::HitPoints() const {
  if (!IsOwned()) return 0;
  const std::string name = PrefabName();
  // The first loaded vehicle with the same prefab name and a Health counts as the player's.
  for (const auto* vehicle : engine::FindAll<STController>())
    if (const auto* health = vehicle->Owner().Get<Health>();
        health && vehicle->PrefabName() == name)
      return health->hp();
  // He owns it, but no loaded vehicle matches.
  return FullHealth;
}

void OwnVehicle::AddToInventory() const {
  if (recipe_ && !IsOwned()) PlayerData::get().playerItems.AddCraftable(recipe_->id, 1);
}

VehicleController* OwnVehicle::Bring(engine::vec3 position, float yaw, float hitPoints) const {
  const std::string name = PrefabName();
  // A name that isn't empty implies a recipe, so `recipe_` isn't null where its id is read.
  auto* vehicle =
      name.empty() ? nullptr : VehicleCraftable::Bring(name, recipe_->id, position, yaw);
  // With a maxHp of 200, a vehicle saved at 30 comes back with 100, and one saved at 150 keeps its
  // 150.
  if (auto* health = vehicle ? vehicle->Owner().Get<Health>() : nullptr)
    health->SetHp(std::max(hitPoints, health->maxHp / 2));
  return vehicle;
}

}  // namespace Gameplay
