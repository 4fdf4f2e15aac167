#pragma once

#include "engine/core/object.h"
#include "ports/on_cell.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// On the collider of a door or a changing room, which is larger than its cell: knows the cell.
class DoorTrigger : public engine::Component, public OnCell {
 public:
  DESCRIBE(DoorTrigger, engine::Component)

  VoxelInfo voxelInfo;
  void SetCell(const VoxelInfo& cell) override { voxelInfo = cell; }
};

}  // namespace Dunmarl
