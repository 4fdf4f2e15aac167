#include "combat/weapons/inventory.h"

REGISTER_COMPONENT(Inventory)

const Inventory::Item* Inventory::Find(std::uint16_t id) const {
  for (const auto* items : {&*items_, &initialItems})
    if (auto item = std::ranges::find(*items, id, &Item::id); item != items->end()) return &*item;
  return nullptr;
}

int Inventory::GetQuantity(std::uint16_t id) const {
  const Item* item = Find(id);
  return item ? item->quantity : 0;
}

void Inventory::AddItem(std::uint16_t id, int quantity) {
  const int now = std::clamp(GetQuantity(id) + quantity, 0, ITEM_CAP);
  std::erase_if(*items_, [&](const Item& item) { return item.id == id; });
  items_->push_back({id, now});
  items_.Save();
}

std::vector<Inventory::Item> Inventory::items() const {
  std::vector<Item> all = *items_;
  for (const Item& first : initialItems)
    if (std::ranges::find(all, first.id, &Item::id) == all.end()) all.push_back(first);
  return all;
}

void Inventory::FillUpTo(const std::vector<Item>& then) {
  for (const auto& [id, quantity] : then)
    if (const int missing = quantity - GetQuantity(id); missing > 0) AddItem(id, missing);
}
