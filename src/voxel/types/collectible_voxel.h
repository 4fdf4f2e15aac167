// Blocks that lie around as items.
#pragma once

#include "voxel/types/voxel.h"

namespace Dunmarl {

/// The block type of a dropped item, and the item itself: a copy of the type's prototype in the
/// world. Shows its icon on the child "Sprite".
class CollectibleVoxel : public Voxel {
 public:
  enum class Type { INVENTORY_ITEM, HEALTH, FOOD };
  Type type = Type::INVENTORY_ITEM;
  int quantity = 1;
  std::uint16_t id = 0;  // of the block or resource that it is; set by whoever drops it
  DESCRIBE(CollectibleVoxel, Voxel, type, quantity, id)

  /// Somebody took it.
  void OnCollected() { engine::Destroy(&Owner()); }

  void OnStart() override;
  void OnFrame() override;
};
DESCRIBE_ENUM_IN(CollectibleVoxel, Type, INVENTORY_ITEM, HEALTH, FOOD)

}  // namespace Dunmarl
