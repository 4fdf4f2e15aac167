#pragma once

#include "engine/core/object.h"
#include "ports/on_cell.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// Links the collider of a door or changing room, which is larger than a cell, to the cell of its
/// block.
class DoorTrigger : public engine::Component, public OnCell {
 public:
  DESCRIBE(DoorTrigger, engine::Component)

  VoxelInfo voxelInfo;
  void SetCell(const VoxelInfo& cell) override { voxelInfo = cell; }
};

}  // namespace Dunmarl
