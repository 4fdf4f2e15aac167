#pragma once

#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// The grass block. Placing it turns a grass block below it into dirt.
class VoxelGrass : public DefaultVoxelEvents {
 public:
  DESCRIBE(VoxelGrass, DefaultVoxelEvents)
  bool OnBlockPlace(const VoxelInfo& cell) override;
};

}  // namespace Dunmarl
