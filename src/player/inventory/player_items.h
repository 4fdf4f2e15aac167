#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/core/stored_record.h"
#include "player/looks/body_part.h"
#include "ports/resource.h"

/// The inventory, which is what the player owns: resources, crafted things, and the blocks and
/// clothes that were unlocked. One record for all worlds. Every change is stored, unless `save` is
/// false; the text is made once for all changes, however many things are gathered at a time.
class PlayerItems {
 public:
  /// A new player has two of resource 8.
  static PlayerItems LoadFromPlayerPrefs() { return {}; }
  void SaveToPrefs();

  // Resources, by their id. Counts may fall below 0.
  void AddResource(int id, int count);
  int GetResourcesCount(int id) const;
  /// Those that the player has some of.
  std::vector<Resource> GetResourcesList() const;

  // Crafted things, by the id of the craftable
  void AddCraftable(int id, int count);
  int GetCraftableCount(int id) const;
  // By the block that it places; for other blocks the count is 0, and nothing is added or used.
  int GetCraftableCountByBlock(std::uint16_t blockId) const;
  void AddToBlocks(std::uint16_t blockId, int count);
  void UseCraftableBlock(std::uint16_t blockId, int count) { AddToBlocks(blockId, -count); }
  /// Makes one of it out of what it needs. False if the player lacks something.
  bool Craft(int craftableId);

  // What was unlocked
  /// For coins, or because it costs none. Videos open blocks by their place: see BlocksController.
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

 private:
  /// As it is stored. Entries keep the order in which they came.
  struct Record {
    std::vector<Resource> resources{{8, 2}};
    std::vector<Resource> blocks;  // what was crafted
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

  std::shared_ptr<Stored> stored_ =  // the store asks it for its text later
      std::make_shared<Stored>(Key, Common::Utils::RecordForm::OneLine);
};
