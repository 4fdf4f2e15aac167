#pragma once

#include <vector>

#include "engine/core/object.h"

/// The pickups that a mob drops when it dies. A player without hit points gets coins instead.
class Loot : public engine::Component {
 public:
  struct LootInfo {
    std::uint16_t id = 0;  // the block id of the pickup
    int quantity = 1;
    DESCRIBE(LootInfo, void, id, quantity)
  };
  std::vector<LootInfo> lootInfo;
  DESCRIBE(Loot, engine::Component, lootInfo)

  void DropLoot() const;
  /// Spawns the pickup with this block id. It lies there until it is collected.
  static engine::Object& SpawnLoot(std::uint16_t id, engine::vec3 position);
};
