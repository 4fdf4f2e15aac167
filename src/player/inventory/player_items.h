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

  /// Adds `count` of the resource with this id. A negative count removes some, even to below 0.
  void AddResource(int id, int count);
  int GetResourcesCount(int id) const;
  /// The resources whose count is above 0.
  std::vector<Resource> GetResourcesList() const;
  /// Every resource entry, also those whose count is 0 or less.
  std::vector<Resource> GetCurrentResources() const { return record().resources; }

  /// Adds `count` of the crafted item with this craftable id. A negative count removes some.
  void AddCraftable(int id, int count);
  int GetCraftableCount(int id) const { return TryGetCraftableValue(id).value_or(0); }
  /// The count of a crafted item, or nothing if the player has never owned it.
  std::optional<int> TryGetCraftableValue(int id) const;
  /// The id and count of each crafted item that the player has ever owned, also counts of 0 or
  /// less.
  std::vector<Resource> GetCurrentBlocks() const { return record().blocks; }
  /// The owned count of the crafted item that places this block; 0 if the block isn't crafted.
  int GetCraftableCountByBlock(std::uint16_t blockId) const;
  /// Adds `count` of the crafted item that places this block; does nothing if it isn't crafted.
  void AddToBlocks(std::uint16_t blockId, int count);
  void UseCraftableBlock(std::uint16_t blockId, int count) { AddToBlocks(blockId, -count); }
  /// Crafts one item and uses up its ingredients. Returns false, and does nothing, if ingredients
  /// are missing or the recipe is unknown or not available.
  bool Craft(int craftableId);

  /// Whether a block was bought with coins, costs no coins, or is a crafted one. For unlocking by
  /// videos, see BlocksController.
  bool IsBlockUnlocked(std::uint16_t blockId) const;
  void OnBlockUnlock(std::uint16_t blockId, bool save);
  bool IsCraftableUnlockedByAd(int craftableId) const;
  void OnCraftableUnlockByAd(int craftableId, bool save);
  /// Whether a piece of clothing was unlocked. Its key is "12.Body" for one part of skin 12, or
  /// just the id for an accessory.
  bool IsItemUnlocked(const std::string& key) const;
  void UnlockItemById(const std::string& key, bool save);
  /// Unlocks one body part of a skin, and counts that for quests. Returns its key, such as
  /// "12.Body".
  std::string OnItemUnlock(BodyPart part, int skinId, bool save);
  /// Unlocks the accessory with this id, and counts that for quests. Returns its key.
  std::string OnItemUnlock(int skinId, bool save);

 private:
  /// The inventory as it is stored. Entries keep the order in which they were added.
  struct Record {
    std::vector<Resource> resources{{8, 2}};
    std::vector<Resource> blocks;  // the id and count of each crafted item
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
