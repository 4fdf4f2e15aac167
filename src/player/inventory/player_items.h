#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/core/ordered_map.h"
#include "player/inventory/resource.h"
#include "player/looks/body_part.h"

/// What the player owns: resources, crafted things, and the blocks and clothes that were unlocked.
/// One record for all worlds. Every change is stored at once, unless `save` is false.
class PlayerItems {
 public:
  static PlayerItems LoadFromPlayerPrefs();
  void SaveToPrefs();

  // Resources, by their id. Counts may fall below 0.
  void AddResource(int id, int count);
  int GetResourcesCount(int id) const;
  /// Those that the player has some of.
  std::vector<Resource> GetResourcesList() const;

  // Crafted things, by the id of the craftable
  void AddCraftable(int id, int count);
  int GetCraftableCount(int id) const;
  /// By the block that it places.
  int GetCraftableCountByBlock(std::uint16_t blockId) const;
  void AddToBlocks(std::uint16_t blockId, int count);
  void UseCraftableBlock(std::uint16_t blockId, int count);
  /// Makes one of it out of what it needs. False if the player lacks something.
  bool Craft(int craftableId);

  // What was unlocked
  bool IsBlockUnlocked(std::uint16_t blockId) const;
  void OnBlockUnlock(std::uint16_t blockId, bool save);
  bool IsCraftableUnlockedByAd(int craftableId) const;
  void OnCraftableUnlockByAd(int craftableId, bool save);
  /// Clothes have keys such as "12.Body", or "12" for a whole skin.
  bool IsItemUnlocked(const std::string& key) const;
  void UnlockItemById(const std::string& key, bool save);
  /// The same, and it counts for quests. Returns the key.
  std::string OnItemUnlock(BodyPart part, int skinId, bool save);
  std::string OnItemUnlock(int skinId, bool save);
};
