/*
 * Swaps a cell's block id through the chunk's simple setter, and lists a block without a category
 * under its counterpart's id.
 */
#include "voxel/behaviours/switch_voxel_events.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(SwitchVoxelEvents)

void SwitchVoxelEvents::Switch(const VoxelInfo& cell) const {
  if (cell) cell.chunk->SetVoxelSimple(cell.rawIndex(), voxelToSwitch);
}

std::uint16_t SwitchVoxelEvents::PlacedAs(std::uint16_t block) const {
  return Engine::GetVoxelType(block).blockCategory == Category::none ? voxelToSwitch : block;
}

}  // namespace Dunmarl
