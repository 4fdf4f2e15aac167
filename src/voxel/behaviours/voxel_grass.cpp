/*
 * Replaces the default placement without calling it, so it must notify the player port itself.
 * Only the exact grass block below becomes dirt, not other kinds of grass.
 */
#include "voxel/behaviours/voxel_grass.h"

#include "ports/player_port.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(VoxelGrass)

bool VoxelGrass::OnBlockPlace(const VoxelInfo& cell) {
  VoxelInfo below = cell.Next(Direction::down);
  if (cell.GetVoxelType().VTransparency == Transparency::solid &&
      below.GetVoxel() == Engine::usefulIDs.grassBlockID)
    Voxel::ChangeBlock(below, Engine::usefulIDs.dirtBlockID, 0);
  PlayerPort::get().BlockPlaced();
  return true;
}

}  // namespace Dunmarl
