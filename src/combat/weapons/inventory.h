#pragma once

#include "engine/core/object.h"
#include "worlds/storage/world_record.h"

/// What a fighter carries besides his things: arrows, and whatever else lies around at night. By
/// the ids of their blocks. Kept with the world.
class Inventory : public engine::Component {
 public:
  static constexpr int ITEM_CAP = 64;  // of each
  struct Item {
    std::uint16_t id = 0;
    int quantity = 0;
    DESCRIBE(Item, void, id, quantity)
  };
  std::vector<Item> initialItems;  // in a new world
  DESCRIBE(Inventory, engine::Component, initialItems)

  int GetQuantity(std::uint16_t id) const;
  void AddItem(std::uint16_t id, int quantity = 1);
  void RemoveItem(std::uint16_t id, int quantity = 1) { AddItem(id, -quantity); }

  std::vector<Item> items() const;
  /// Gives back what is less now than it was then.
  void FillUpTo(const std::vector<Item>& then);

 private:
  const Item* Find(std::uint16_t id) const;
  WorldRecord<std::vector<Item>> items_{"fights.items"};  // what was never had isn't listed
};
