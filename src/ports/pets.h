#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

namespace Dunmarl {

struct VoxelInfo;

/// The pets that help the player to find things.
struct Pets : Common::Port<Pets> {
  virtual ~Pets() = default;
  /// The player dug in that cell. True if a pet wanted him to: what it found falls out there.
  virtual bool DigUp(const VoxelInfo&, engine::vec3 /*place*/) { return false; }
};

}  // namespace Dunmarl
