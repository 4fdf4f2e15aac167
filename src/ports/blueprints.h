#pragma once

#include <cstdint>

#include "common/core/port.h"

namespace Dunmarl {

struct Index;

/// The blueprints that are placed in the world. A cell that still lacks its block holds the ghost
/// block `blueprintID`.
struct Blueprints : Common::Port<Blueprints> {
  virtual ~Blueprints() = default;
  /// Returns the block that a blueprint needs in that cell of the world, or 0 if none covers it.
  virtual std::uint16_t GetRealVoxel(const Index& /*cell*/) const { return 0; }
  /// True if an unfinished blueprint covers the cell, and the cell already holds the block it
  /// needs.
  virtual bool IsBuiltByPlan(const Index& /*cell*/) const { return false; }
  /// True for a ghost cell of a blueprint's floor, which is solid so that the player can walk on
  /// it. False while the player's body overlaps the cell.
  virtual bool IsFloor(const Index& /*cell*/) const { return false; }
};

}  // namespace Dunmarl
