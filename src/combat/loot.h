#pragma once

#include <vector>

#include "engine/core/object.h"

/// What a creature leaves behind when it dies.
class Loot : public engine::Component {
 public:
  struct LootInfo {
    std::uint16_t id = 0;  // the block of the pickup
    int quantity = 1;
    DESCRIBE(LootInfo, void, id, quantity)
  };
  std::vector<LootInfo> lootInfo;
  DESCRIBE(Loot, engine::Component, lootInfo)

  void DropLoot() const;
  /// One of those blocks lies there then, until somebody takes it.
  static engine::Object& SpawnLoot(std::uint16_t id, engine::vec3 place);
};
