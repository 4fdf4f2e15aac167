// Blocks that are objects: chests, machines, lamps.
#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Spawns a copy of a template on each cell with this block, at every mesh rebuild. Its blocks need
/// `hasStartBehaviour`.
class TemplateSpawnerVoxelEvents : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> templateToSpawn;
  /// Whether the copies get `eulerRotation` instead of their cell's rotation.
  bool setRotation = false;
  engine::vec3 eulerRotation{0};
  DESCRIBE(TemplateSpawnerVoxelEvents, DefaultVoxelEvents, templateToSpawn, setRotation,
           eulerRotation)

  const engine::Template* Brings() const override { return templateToSpawn.get(); }
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
};

}  // namespace Dunmarl
