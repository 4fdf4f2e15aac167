/*
 * Stores item counts with the world, as an overlay on `initialItems`. The first change to an item
 * writes its count under its own key and adds its id to a list. Reads prefer the stored count and
 * fall back to the initial one. The list is the only way to find the stored keys again.
 */
#include "combat/weapons/inventory.h"

#include "common/core/conversions.h"
#include "worlds/storage/world_player_prefs.h"

REGISTER_COMPONENT(Inventory)

namespace {
/// The store key of a list of item ids, separated by spaces. The player has the initial quantity of
/// each item that isn't in the list.
constexpr auto ListOfIdsKey = "inventory.keys";
std::string QuantityKey(std::uint16_t id) { return engine::Join("inventory.", id); }

std::vector<std::uint16_t> StoredIds() {
  std::vector<std::uint16_t> ids;
  const std::string list = WorldPlayerPrefs::get().GetString(ListOfIdsKey, "");
  for (const auto& piece : Split(list, ' '))
    if (const auto id = ToNumber<std::uint16_t>(piece)) ids.push_back(*id);
  return ids;
}
}  // namespace

std::vector<Inventory::InitialInventoryItem> Inventory::items() const {
  std::vector<InitialInventoryItem> all;
  for (std::uint16_t id : StoredIds())
    all.push_back({id, WorldPlayerPrefs::get().GetInt(QuantityKey(id), 0)});
  // A stored count hides the initial one even at 0, so a used-up item doesn't come back.
  for (const InitialInventoryItem& initial : initialItems)
    if (std::ranges::find(all, initial.id, &InitialInventoryItem::id) == all.end())
      all.push_back(initial);
  return all;
}

int Inventory::GetQuantity(std::uint16_t id) const {
  const WorldPlayerPrefs& prefs = WorldPlayerPrefs::get();
  const std::string key = QuantityKey(id);
  if (prefs.HasString(ListOfIdsKey) && prefs.HasInt(key)) return prefs.GetInt(key);
  const auto initial = std::ranges::find(initialItems, id, &InitialInventoryItem::id);
  return initial == initialItems.end() ? 0 : initial->quantity;
}

void Inventory::AddItem(std::uint16_t id, int quantity) {
  WorldPlayerPrefs& prefs = WorldPlayerPrefs::get();
  // With 60 held, adding 10 gives 64; with 3 held, removing 5 gives 0.
  prefs.SetInt(QuantityKey(id), std::clamp(GetQuantity(id) + quantity, 0, ITEM_CAP));
  // A second entry would make items() return the item twice.
  if (std::ranges::count(StoredIds(), id) > 0) return;
  const std::string list = prefs.GetString(ListOfIdsKey, "");
  prefs.SetString(ListOfIdsKey, engine::Join(list, list.empty() ? "" : " ", id));
}

void Inventory::FillUpTo(const std::vector<InitialInventoryItem>& minimum) {
  for (const auto& [id, quantity] : minimum)
    if (const int missing = quantity - GetQuantity(id); missing > 0) AddItem(id, missing);
}

void Inventory::Restart() {
  WorldPlayerPrefs& prefs = WorldPlayerPrefs::get();
  // The quantities go first, because their keys can be found only through the list.
  for (std::uint16_t id : StoredIds()) prefs.DeleteKey(QuantityKey(id));
  prefs.DeleteKey(ListOfIdsKey);
}
