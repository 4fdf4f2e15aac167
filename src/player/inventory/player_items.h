#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/core/stored_record.h"
#include "player/looks/body_part.h"
#include "ports/resource.h"

/// The inventory: resources, crafted items, and unlocked blocks and clothes. One record serves all
/// worlds. Every change is stored unless `save` is false; many changes in a row are serialised only
/// once.
class PlayerItems {
 public:
  /// Loads the stored inventory. A new player starts with two wood (resource 8).
  static PlayerItems LoadFromPlayerPrefs() { return {}; }
  void SaveToPrefs();

  // Resources, by their id. Counts may fall below 0.
  void AddResource(int id, int count);
  int GetResourcesCount(int id) const;
  /// The resources whose count is above 0.
  std::vector<Resource> GetResourcesList() const;
  /// Every resource entry, also those whose count is 0 or less.
  std::vector<Resource> GetCurrentResources() const { return record().resources; }

  // Crafted items, by their craftable id.
  void AddCraftable(int id, int count);
  int GetCraftableCount(int id) const { return TryGetCraftableValue(id).value_or(0); }
  /// The count of a crafted item, or nothing if the player has never owned it.
  std::optional<int> TryGetCraftableValue(int id) const;
  /// Every entry of a crafted item, also those whose count is 0 or less.
  std::vector<Resource> GetCurrentBlocks() const { return record().blocks; }
  // These find a crafted item by the block that it places. Other blocks count as 0 and are ignored.
  int GetCraftableCountByBlock(std::uint16_t blockId) const;
  void AddToBlocks(std::uint16_t blockId, int count);
  void UseCraftableBlock(std::uint16_t blockId, int count) { AddToBlocks(blockId, -count); }
  /// Crafts one item and uses up its ingredients. Returns false if any are missing.
  bool Craft(int craftableId);

  // Unlocked blocks, recipes and clothes.
  /// Whether a block was bought with coins or is free. For videos, see BlocksController.
  bool IsBlockUnlocked(std::uint16_t blockId) const;
  void OnBlockUnlock(std::uint16_t blockId, bool save);
  bool IsCraftableUnlockedByAd(int craftableId) const;
  void OnCraftableUnlockByAd(int craftableId, bool save);
  /// Clothes have keys such as "12.Body", or "12" for a whole skin.
  bool IsItemUnlocked(const std::string& key) const;
  void UnlockItemById(const std::string& key, bool save);
  /// Like UnlockItemById, but also counts for quests. Returns the key.
  std::string OnItemUnlock(BodyPart part, int skinId, bool save);
  std::string OnItemUnlock(int skinId, bool save);

 private:
  /// The stored form. Entries keep the order in which they were added.
  struct Record {
    std::vector<Resource> resources{{8, 2}};
    std::vector<Resource> blocks;  // crafted items
    std::vector<int> _unlockedBlock;
    std::vector<int> _unlockedCraftablesByAd;
    std::vector<std::string> _unlockedClothes;
    DESCRIBE(Record, void, resources, blocks, _unlockedBlock, _unlockedCraftablesByAd,
             _unlockedClothes)
    void OnAfterDeserialize();
  };
  template <class T>
  void Unlock(std::vector<T>& list, const T& item, bool save);

  static constexpr auto Key = "player.equipment";
  using Stored = Common::Utils::StoredRecord<Record>;
  Record& record() { return **stored_; }
  const Record& record() const { return **stored_; }

  std::shared_ptr<Stored> stored_ =  // shared, since the store serialises it later
      std::make_shared<Stored>(Key, Common::Utils::RecordForm::OneLine);
};
