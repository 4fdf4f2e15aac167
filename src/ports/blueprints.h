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
  /// Whether the cell holds the block that an unfinished plan builds there.
  virtual bool IsBuiltByPlan(const Index& /*cell*/) const { return false; }
  /// True for a ghost cell of a blueprint's floor, which has a collider so that one can walk on it.
  virtual bool IsFloor(const Index& /*cell*/) const { return false; }
};

}  // namespace Dunmarl
