#pragma once

#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Gives light. Its blocks have `hasStartBehaviour`.
class TorchVoxelEvents : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> torchLightTemplate;
  DESCRIBE(TorchVoxelEvents, DefaultVoxelEvents, torchLightTemplate)
  REQUIRED(torchLightTemplate)

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
};

}  // namespace Dunmarl
