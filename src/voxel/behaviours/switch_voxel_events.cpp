#include "voxel/behaviours/switch_voxel_events.h"

#include "voxel/core/chunk.h"

namespace Dunmarl {

REGISTER_COMPONENT(SwitchVoxelEvents)

void SwitchVoxelEvents::Switch(const VoxelInfo& cell) const {
  if (cell) cell.chunk->SetVoxelSimple(cell.rawIndex(), voxelToSwitch);
}

}  // namespace Dunmarl
