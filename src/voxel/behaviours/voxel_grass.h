#pragma once

#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Grass that turns the grass below it into dirt, and nothing else.
class VoxelGrass : public DefaultVoxelEvents {
 public:
  DESCRIBE(VoxelGrass, DefaultVoxelEvents)
  bool OnBlockPlace(const VoxelInfo& cell) override;
};

}  // namespace Dunmarl
