#include "voxel/mesh/mesh_creator.h"

#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

void PrepareChunk(Chunk& chunk, bool triggerVoxelEvents) {
  for (engine::Object* child : chunk.Owner().Children())
    if (child->Tag() != "DontDestroyOnRebild") engine::Destroy(child);
  if (!triggerVoxelEvents) return;
  const auto& cells = chunk.VoxelData;
  // The last block id that was found to have no start behaviour. Most cells hold the same block as
  // the previous cell, so whole runs of this id are skipped at once.
  std::uint16_t skippedId = 0;
  auto next = [&](int from) {
    auto other = [&](std::uint16_t id) { return id != skippedId; };
    return int(std::find_if(cells.begin() + from, cells.end(), other) - cells.begin());
  };
  for (int cell = next(0); cell < int(cells.size()); cell = next(cell + 1)) {
    const std::uint16_t id = cells[cell];
    if (!Engine::Traits[id].hasStartBehaviour) {
      skippedId = id;
      continue;
    }
    Index at = chunk.IndexOf(cell);
    if (auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(id))
      behaviour->OnBlockRebuilded(chunk, at.x, at.y, at.z);
  }
}

}  // namespace Dunmarl
