#pragma once

#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// A block with a light. Its blocks need `hasStartBehaviour`. If it `burns`, it can't be placed in
/// water, and goes out when water reaches it.
class TorchVoxelEvents : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> torchLightTemplate;
  bool burns = false;
  DESCRIBE(TorchVoxelEvents, DefaultVoxelEvents, torchLightTemplate, burns)
  REQUIRED(torchLightTemplate)

  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;

 private:
  bool IsDrowned(const Chunk& chunk, Index cell) const;
};

}  // namespace Dunmarl
