#pragma once

#include "engine/core/object.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// Calls OnBlockEnter and OnBlockStay on the blocks that its object moves through.
class ColliderEventsSender : public engine::Component {
 public:
  DESCRIBE(ColliderEventsSender, engine::Component)
  void OnPhysicsStep() override;

 private:
  VoxelInfo last_;
};

}  // namespace Dunmarl
