/*
 * Keeps the player's resources, crafted items and unlocks in one record and writes it to the
 * store. Amounts are lists of id and count in which a missing entry means 0; unlocks are lists
 * without repeats. Changes go to the record first and are then handed to SaveToPrefs, which the
 * unlocking methods can leave to the caller. Craft combines these parts: it checks, takes the
 * ingredients, adds the item, saves, and then reports to quests, achievements and statistics.
 */
#include "player/inventory/player_items.h"

#include <algorithm>

#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "framework/managers/achievements.h"
#include "framework/stats/stats_manager.h"
#include "player/progress/progress_counter.h"
#include "player/progress/progress_manager.h"
#include "ports/crafting.h"
#include "ports/hospital.h"
#include "ports/quests.h"
#include "ports/soft_currency.h"
#include "voxel/core/engine.h"

using Common::Managers::BlocksUnlockingModule;
using Common::Managers::Manager, Common::Managers::StatsManager;

namespace {
int CountOf(const std::vector<Resource>& things, int id) {
  auto found = std::ranges::find(things, id, &Resource::id);
  return found == things.end() ? 0 : found->count;
}

/// Returns the count of the thing with this id. It is added to the list if it isn't there.
int& Entry(std::vector<Resource>& things, int id) {
  // Adding another entry may move the list's contents, so the returned reference has to be used at
  // once.
  auto found = std::ranges::find(things, id, &Resource::id);
  return found == things.end() ? things.emplace_back(id, 0).count : found->count;
}

/// Removes repeated entries for the same thing. The last one is kept.
void MergeEntries(std::vector<Resource>& things) {
  // The count is assigned, not added: (5, 2), (7, 1), (5, 3) becomes (5, 3), (7, 1).
  for (const auto& [id, count] : std::exchange(things, {})) Entry(things, id) = count;
}

bool Contains(const auto& list, const auto& item) {
  return std::ranges::find(list, item) != list.end();
}

bool HasAll(const std::vector<Resource>& owned, const std::vector<Resource>& needed) {
  // An empty list of needs is always met.
  return std::ranges::all_of(
      needed, [&](const Resource& thing) { return CountOf(owned, thing.id) >= thing.count; });
}
}  // namespace

// The lookups stop at the first entry with an id, so repeats in the stored data have to go before
// the lists are used.
void PlayerItems::Record::OnAfterDeserialize() {
  MergeEntries(resources);
  MergeEntries(blocks);
}

void PlayerItems::SaveToPrefs() {
  // The store receives a function, not the text, so the text reflects the record at the time of
  // that call. It captures stored_ and not this object, which PlayerData::OnWorldChange assigns
  // anew.
  engine::Store::SetLater(Key, [stored = stored_] { return stored->Text(); });
}

void PlayerItems::AddResource(int id, int count) {
  // A negative count takes resources away. Nothing stops at 0 here, so callers check the amount
  // first.
  Entry(record().resources, id) += count;
  SaveToPrefs();
}

int PlayerItems::GetResourcesCount(int id) const { return CountOf(record().resources, id); }

std::vector<Resource> PlayerItems::GetResourcesList() const {
  // `owned` is a copy; entries at 0 or below vanish from the result but stay in the record.
  auto owned = GetCurrentResources();
  std::erase_if(owned, [](const Resource& resource) { return resource.count <= 0; });
  return owned;
}

void PlayerItems::AddCraftable(int id, int count) {
  const Craftable* craftable = CraftingCatalogue::get().GetCraftable(id);
  // A negative count is recorded as placing the item, once for each call whatever the amount.
  if (count < 0 && craftable)
    Manager::Get<StatsManager>().ItemPlaced(craftable->GetStatsCategory(),
                                            craftable->GetStatsName());
  Entry(record().blocks, id) += count;
  SaveToPrefs();
}

std::optional<int> PlayerItems::TryGetCraftableValue(int id) const {
  auto found = std::ranges::find(record().blocks, id, &Resource::id);
  // Unlike a count of 0, an empty result tells that the record has no entry for this id.
  return found == record().blocks.end() ? std::nullopt : std::optional(found->count);
}

int PlayerItems::GetCraftableCountByBlock(std::uint16_t blockId) const {
  return GetCraftableCount(CraftingCatalogue::get().GetCraftableIdFromBlock(blockId));
}

void PlayerItems::AddToBlocks(std::uint16_t blockId, int count) {
  int id = CraftingCatalogue::get().GetCraftableIdFromBlock(blockId);
  // A negative id means that no recipe makes this block, and the call then does nothing.
  if (id >= 0) AddCraftable(id, count);
}

// All conditions are checked before anything is taken, so a false result leaves the record as it
// was.
bool PlayerItems::Craft(int craftableId) {
  auto& catalogue = CraftingCatalogue::get();
  const Craftable* recipe = catalogue.GetCraftable(craftableId);
  if (!recipe || catalogue.GetCraftableStatus(craftableId) != CraftableStatus::Craftable ||
      !HasAll(record().resources, recipe->requiredResourcesToCraft) ||
      !HasAll(record().blocks, recipe->requiredCraftableToCraft))
    return false;

  int used = 0;
  for (const auto& [id, count] : recipe->requiredResourcesToCraft) {
    Entry(record().resources, id) -= count;
    // Only resources count as used material, not crafted ingredients: 3 of one and 2 of another
    // give 5.
    used += count;
  }
  // The record is changed directly, because AddCraftable would report the ingredients as placed.
  for (const auto& [id, count] : recipe->requiredCraftableToCraft)
    Entry(record().blocks, id) -= count;
  Entry(record().blocks, craftableId) += 1;
  SaveToPrefs();

  auto& quests = Quests::get();
  // Each quest that unlocks the recipe gives its own experience; a prize of 0 is skipped.
  if (Manager::Contains<ProgressManager>())
    for (int quest : recipe->unlockingQuestId)
      if (int prize = quests.LevelPrize(quest))
        Manager::Get<ProgressManager>().IncreaseExperience(prize);
  if (auto* block = recipe->craftableObject()) {
    if (auto* achievement = block->Get<AchievementReporter>()) achievement->Report();
    Hospital::get().OnItemCrafted(*block);
  }
  ProgressCounter::get()->Add(Countables::MATERIALS_USED_FOR_CRAFTING, used);
  ProgressCounter::get()->Increment(Countables::ITEMS_CRAFTED);
  Manager::Get<StatsManager>().ItemCrafted();
  quests.IncreaseQuestOfType(QuestType::CraftAny, 1);
  quests.IncreaseQuestOfTypeParametric(QuestType::CraftOfX, craftableId, 1);
  return true;
}

template <class T>
void PlayerItems::Unlock(std::vector<T>& list, const T& item, bool save) {
  // An item that is already listed isn't added again, though the record is still saved if asked.
  // With `save` false the caller has to call SaveToPrefs later.
  if (!Contains(list, item)) list.push_back(item);
  if (save) SaveToPrefs();
}

bool PlayerItems::IsBlockUnlocked(std::uint16_t blockId) const {
  // Craftable blocks are limited by the owned count instead, so they are never locked.
  if (Dunmarl::Engine::GetVoxelType(blockId).blockCategory == Dunmarl::Category::craftable)
    return true;
  if (Contains(record()._unlockedBlock, blockId)) return true;
  // When coins unlock blocks, one that costs nothing is open without being listed. The price is
  // not asked for otherwise.
  return Gameplay::ModelManager::Of<BlocksUnlockingModule>().IsUnlockedByCurrency() &&
         SoftCurrency::get().BlockCost(blockId) <= 0;
}

void PlayerItems::OnBlockUnlock(std::uint16_t blockId, bool save) {
  // The list holds int and the id is 16 bits wide, so the type is given explicitly; it couldn't be
  // deduced from both.
  Unlock<int>(record()._unlockedBlock, blockId, save);
}

bool PlayerItems::IsCraftableUnlockedByAd(int craftableId) const {
  return Contains(record()._unlockedCraftablesByAd, craftableId);
}

void PlayerItems::OnCraftableUnlockByAd(int craftableId, bool save) {
  Unlock(record()._unlockedCraftablesByAd, craftableId, save);
}

bool PlayerItems::IsItemUnlocked(const std::string& key) const {
  // The key must have the exact form that OnItemUnlock returns.
  return Contains(record()._unlockedClothes, key);
}

// This only records the unlock; the quest for buying clothes advances in the OnItemUnlock methods.
void PlayerItems::UnlockItemById(const std::string& key, bool save) {
  Unlock(record()._unlockedClothes, key, save);
}

std::string PlayerItems::OnItemUnlock(BodyPart part, int skinId, bool save) {
  // Skin 12 gives "12." followed by the name of the body part, so the same number can be unlocked
  // for one part and not for another.
  auto key = engine::Join(skinId, ".", engine::NameOf(part));
  UnlockItemById(key, save);
  Quests::get().IncreaseQuestOfType(QuestType::BuyXClothes, 1);
  return key;
}

std::string PlayerItems::OnItemUnlock(int skinId, bool save) {
  // The key is the bare number, such as "12", and never matches a key that includes a body part.
  auto key = std::to_string(skinId);
  UnlockItemById(key, save);
  Quests::get().IncreaseQuestOfType(QuestType::BuyXClothes, 1);
  return key;
}
