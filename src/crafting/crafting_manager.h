#pragma once

#include "crafting/craftable_list.h"
#include "framework/managers/game_callbacks.h"
#include "interactive/pickups.h"
#include "ports/crafting.h"
#include "ports/drops.h"

/// Answers every question about recipes and resources, and lets things fall out of destroyed
/// blocks.
///
///   auto& crafting = Manager::Get<CraftingManager>();
///   for (Craftable* recipe : crafting.GetCraftableList())
///     if (recipe->ShouldBeActive()) ...
///
/// Before a world is loaded, recipes know nothing of their blocks.
class CraftingManager : public Common::Managers::Manager,
                        public Common::Managers::IGameCallbacksListener,
                        public CraftingCatalogue,
                        public Dunmarl::Drops {
 public:
  DESCRIBE(CraftingManager, Manager)

  void Init() override;

  // Recipes
  const std::vector<Craftable*>& GetCraftableList() {
    return GetCraftableListInstance().craftableList();
  }  // by id
  Craftable* GetCraftable(int id) override { return GetCraftableListInstance().GetCraftable(id); }
  Craftable* GetCraftableFromBlock(int block) {
    return GetCraftableListInstance().GetCraftableFromBlock(block);
  }
  int GetCraftableIdFromBlock(std::uint16_t block) override;
  std::shared_ptr<engine::Sprite> GetCraftableGraphic(int id);
  Craftable* GetWeaponById(int weaponId) override {
    return GetCraftableListInstance().GetWeaponById(weaponId);
  }

  /// Those of the side that the player of this world is on. For whoever lets him join one.
  void LoadCraftableList();

  // Resources
  /// One entry for each, with a count of 0.
  std::vector<Resource> GetResourcesList(bool getOnlyVisibleOnList);
  const ResourceSpawn* GetResourceDefinition(int id) {
    return GetCraftableListInstance().GetResourceDefinition(id);
  }
  std::vector<int> ResourceIds() override;
  std::shared_ptr<engine::Sprite> GetResourceImage(int resource) override;
  std::string GetResourceTitle(int resource) override;
  std::optional<int> RandomResource() override;
  /// The resource that pets lay, or -1.
  int ShouldSpawnEgg();

  // What the player can pick up. `spawnWithRandomForce` lets it spring to some side.
  /// What falls out of a destroyed block.
  void Spawn(std::uint16_t block, engine::vec3 position) override;
  void SpawnResource(engine::vec3 position, int resource, bool spawnWithRandomForce);
  void SpawnRandomResource(engine::vec3 position, bool spawnWithRandomForce);
  /// What a vehicle leaves when it is wrecked.
  void SpawnCustomCraftable(engine::vec3 position, const Craftable& craftable);

  void OnGameplayStarted() override;

 private:
  CraftableList& GetCraftableListInstance();

  std::optional<CraftableList> list_;
};
