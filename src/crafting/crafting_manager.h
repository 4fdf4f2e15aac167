#pragma once

#include "crafting/craftable_list.h"
#include "framework/managers/game_callbacks.h"
#include "interactive/pickups.h"
#include "ports/crafting.h"
#include "ports/drops.h"

/// Looks up recipes and resources, and spawns the drops of destroyed blocks.
///
///   auto& crafting = Manager::Get<CraftingManager>();
///   for (Craftable* recipe : crafting.GetCraftableList())
///     if (recipe->ShouldBeActive()) ...
///
/// Recipes are linked to their blocks only once a world is loaded.
class CraftingManager : public Common::Managers::Manager,
                        public Common::Managers::IGameCallbacksListener,
                        public CraftingCatalogue,
                        public Dunmarl::Drops {
 public:
  DESCRIBE(CraftingManager, Manager)

  void Init() override;

  // Recipes
  /// Returns all recipes, sorted by id.
  const std::vector<Craftable*>& GetCraftableList() {
    return GetCraftableListInstance().craftableList();
  }
  Craftable* GetCraftable(int id) override { return GetCraftableListInstance().GetCraftable(id); }
  Craftable* GetCraftableFromBlock(int block) {
    return GetCraftableListInstance().GetCraftableFromBlock(block);
  }
  int GetCraftableIdFromBlock(std::uint16_t block) override;
  std::shared_ptr<engine::Sprite> GetCraftableGraphic(int id);
  Craftable* GetWeaponById(int weaponId) override {
    return GetCraftableListInstance().GetWeaponById(weaponId);
  }

  /// Loads the recipes of the player's faction in this world. Call it when the player joins one.
  void LoadCraftableList();

  // Resources
  /// Returns one entry with a count of 0 for each resource, optionally only for those that the
  /// crafting tab shows.
  std::vector<Resource> GetResourcesList(bool getOnlyVisibleOnList);
  const ResourceSpawn* GetResourceDefinition(int id) {
    return GetCraftableListInstance().GetResourceDefinition(id);
  }
  std::vector<int> ResourceIds() override;
  std::shared_ptr<engine::Sprite> GetResourceImage(int resource) override;
  std::string GetResourceTitle(int resource) override;
  std::optional<int> RandomResource() override;
  /// Returns the id of the resource that pets lay as eggs, or -1 if the game has none.
  int ShouldSpawnEgg();

  // Pickups. `spawnWithRandomForce` tosses one in a random direction; otherwise it hops up.
  /// Spawns the drop of a destroyed block: its craftable, or perhaps a resource.
  void Spawn(std::uint16_t block, engine::vec3 position) override;
  void SpawnResource(engine::vec3 position, int resource, bool spawnWithRandomForce);
  void SpawnRandomResource(engine::vec3 position, bool spawnWithRandomForce);
  /// Spawns a pickup of a craftable that is no block, such as a vehicle.
  void SpawnCustomCraftable(engine::vec3 position, const Craftable& craftable);

  void OnGameplayStarted() override;
  void ConnectRecipesToWorlds();

 private:
  CraftableList& GetCraftableListInstance();

  std::optional<CraftableList> list_;
};
