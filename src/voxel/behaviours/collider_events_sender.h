#pragma once

#include "engine/core/object.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// On something that moves: tells the blocks it passes through.
class ColliderEventsSender : public engine::Component {
 public:
  DESCRIBE(ColliderEventsSender, engine::Component)
  void OnPhysicsStep() override;

 private:
  VoxelInfo last_;
};

}  // namespace Dunmarl
