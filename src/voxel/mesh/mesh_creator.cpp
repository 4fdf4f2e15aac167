#include "voxel/mesh/mesh_creator.h"

#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

void PrepareChunk(Chunk& chunk, bool triggerVoxelEvents) {
  for (engine::Object* child : chunk.Owner().Children())
    if (child->Tag() != "DontDestroyOnRebild") engine::Destroy(child);
  if (!triggerVoxelEvents) return;
  for (int cell = 0; cell < int(chunk.VoxelData.size()); ++cell) {
    std::uint16_t id = chunk.GetVoxelSimple(cell);
    if (!Engine::Traits[id].hasStartBehaviour) continue;
    Index at = chunk.IndexOf(cell);
    if (auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(id))
      behaviour->OnBlockRebuilded(chunk, at.x, at.y, at.z);
  }
}

}  // namespace Dunmarl
