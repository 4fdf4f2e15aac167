// Dropped items that the player can pick up.
#pragma once

#include "voxel/types/voxel.h"

namespace Dunmarl {

/// The block type of a dropped item. The item in the world is a copy of the type's prototype, and
/// shows its icon on the child "Sprite".
class CollectibleVoxel : public Voxel {
 public:
  enum class Type { INVENTORY_ITEM, HEALTH, FOOD };
  Type type = Type::INVENTORY_ITEM;
  int quantity = 1;
  std::uint16_t id = 0;  // the item's block or resource id; set by the code that drops it
  DESCRIBE(CollectibleVoxel, Voxel, type, quantity, id)

  /// Destroys the item's object. Call it once the item has been picked up.
  void OnCollected() { engine::Destroy(&Owner()); }

  void OnStart() override;
  void OnFrame() override;
};
DESCRIBE_ENUM_IN(CollectibleVoxel, Type, INVENTORY_ITEM, HEALTH, FOOD)

}  // namespace Dunmarl
