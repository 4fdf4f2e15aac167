#pragma once

#include "common/core/claims.h"
#include "engine/core/object.h"

/// The survival inventory on the player: arrows and other pickups, counted by the id of their
/// block. It is separate from the main inventory (PlayerItems), and stored with the world.
class Inventory : public engine::Component {
 public:
  static constexpr int ITEM_CAP = 64;  // the most that the player can carry of each item
  struct InitialInventoryItem {
    std::uint16_t id = 0;
    int quantity = 0;
    DESCRIBE(InitialInventoryItem, void, id, quantity)
  };
  std::vector<InitialInventoryItem> initialItems;  // what the player has in a new world
  std::uint16_t currentItemId = 599;               // the item that the HUD counts; the bow sets it
  DESCRIBE(Inventory, engine::Component, initialItems, currentItemId)

  int GetQuantity(std::uint16_t id) const;
  /// The ammo that the HUD shows: the quantity of the current item, without an arrow on the bow.
  int GetCurrentItemQuantity() const { return GetQuantity(currentItemId) - (nocked ? 1 : 0); }
  /// Claimed while an arrow of the current kind lies on the drawn bow. It leaves the inventory only
  /// when it is shot, so lowering the bow doesn't lose it.
  Common::Claims nocked;
  /// Adds `quantity` of the item, or removes it if negative. The total stays between 0 and
  /// ITEM_CAP.
  void AddItem(std::uint16_t id, int quantity = 1);
  void RemoveItem(std::uint16_t id, int quantity = 1) { AddItem(id, -quantity); }

  /// Every item with its current quantity, which may be 0.
  std::vector<InitialInventoryItem> items() const;
  /// Raises each quantity to at least that in `minimum`.
  void FillUpTo(const std::vector<InitialInventoryItem>& minimum);
  /// Resets the inventory to `initialItems`.
  void Restart();
};
