/*
 * Applies one water test both to refuse the placing of a torch and to withhold its light.
 */
#include "voxel/behaviours/torch_voxel_events.h"

#include "voxel/core/engine.h"
#include "voxel/core/water_flow.h"

namespace Dunmarl {

REGISTER_COMPONENT(TorchVoxelEvents)

bool TorchVoxelEvents::IsDrowned(const Chunk& chunk, Index cell) const {
  return burns && IsInWater(chunk, cell, Engine::usefulIDs.waterBlockID);
}

bool TorchVoxelEvents::OnBlockPlace(const VoxelInfo& cell) {
  return !IsDrowned(*cell.chunk, cell.index) && DefaultVoxelEvents::OnBlockPlace(cell);
}

void TorchVoxelEvents::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  // Attached objects are destroyed at each rebuild, so creating none here is enough to put the
  // light out.
  if (torchLightTemplate && !IsDrowned(chunk, {x, y, z}))
    Attach(*torchLightTemplate, VoxelInfo({x, y, z}, chunk));
}

}  // namespace Dunmarl
