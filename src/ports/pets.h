#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

namespace Dunmarl {

struct VoxelInfo;

/// The pet that helps the player to find things.
struct Pets : Common::Port<Pets> {
  virtual ~Pets() = default;
  /// It wants the player to dig in that cell.
  virtual bool Seeks(const VoxelInfo&) { return false; }
  /// The player dug there: ends the search, and drops what was looked for.
  virtual void FindResource(engine::vec3 /*position*/) {}
};

}  // namespace Dunmarl
