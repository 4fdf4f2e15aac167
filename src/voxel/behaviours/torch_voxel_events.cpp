#include "voxel/behaviours/torch_voxel_events.h"

namespace Dunmarl {

REGISTER_COMPONENT(TorchVoxelEvents)

void TorchVoxelEvents::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  if (torchLightTemplate) Attach(*torchLightTemplate, VoxelInfo({x, y, z}, chunk));
}

}  // namespace Dunmarl
