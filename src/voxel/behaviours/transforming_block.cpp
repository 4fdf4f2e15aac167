#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

/// A block that may turn into the block `changeForVoxel` when it is placed.
class TransformingBlock : public DefaultVoxelEvents {
 public:
  std::uint16_t changeForVoxel = 0;
  float possiblity = 0;  // the probability of the change, 0..1
  DESCRIBE(TransformingBlock, DefaultVoxelEvents, changeForVoxel, possiblity)

  bool OnBlockPlace(const VoxelInfo& cell) override {
    bool changes = engine::Random::Range(0.0f, 1.0f) <= possiblity;
    cell.SetVoxel(changes ? changeForVoxel : cell.GetVoxel(), true);
    return DefaultVoxelEvents::OnBlockPlace(cell);
  }
};
REGISTER_COMPONENT(TransformingBlock)

}  // namespace Dunmarl
