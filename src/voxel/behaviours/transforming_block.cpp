#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

/// May turn into another block when it is placed.
class TransformingBlock : public DefaultVoxelEvents {
 public:
  std::uint16_t changeForVoxel = 0;
  float possiblity = 0;  // 0..1
  DESCRIBE(TransformingBlock, DefaultVoxelEvents, changeForVoxel, possiblity)

  bool OnBlockPlace(const VoxelInfo& cell) override {
    bool changes = engine::Random::Range(0.0f, 1.0f) <= possiblity;
    cell.SetVoxel(changes ? changeForVoxel : cell.GetVoxel(), true);
    return DefaultVoxelEvents::OnBlockPlace(cell);
  }
};
REGISTER_COMPONENT(TransformingBlock)

}  // namespace Dunmarl
