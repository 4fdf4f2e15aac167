/*
 * Tests a cell's block against the listed rails and, if it matches, creates a train there that
 * outlasts the chunk's mesh rebuilds.
 */
#include "voxel/behaviours/spawn_template.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(SpawnTemplate)

bool SpawnTemplate::Spawn(const VoxelInfo& cell) const {
  if (!trainTemplate ||
      std::ranges::find(canSpawnOnTracks, cell.GetVoxel()) == canSpawnOnTracks.end())
    return false;
  static constexpr float degrees[] = {90, 180, 270, 180};
  // The modulo keeps the index within the four entries.
  engine::quat turn = engine::FromEuler({0, degrees[cell.GetVoxelRotation() % 4], 0});
  SpawnInWorld(*trainTemplate, cell, cell.Position(), turn, ExampleInventory::HeldBlock);
  return true;
}

}  // namespace Dunmarl
