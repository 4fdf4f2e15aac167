#pragma once

#include <cstdint>

#include "common/core/port.h"

namespace Dunmarl {

struct Index;

/// Plans of buildings that stand in the world. Their missing blocks are cells with the block
/// `blueprintID`.
struct Blueprints : Common::Port<Blueprints> {
  virtual ~Blueprints() = default;
  /// The block that belongs into a cell of the world; 0 if no plan has one there.
  virtual std::uint16_t GetRealVoxel(const Index& /*cell*/) const { return 0; }
  /// A cell of a plan's floor, which carries whoever walks over it.
  virtual bool IsFloor(const Index& /*cell*/) const { return false; }
};

}  // namespace Dunmarl
