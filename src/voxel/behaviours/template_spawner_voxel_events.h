// Blocks that are objects: chests, machines, lamps.
#pragma once

#include "engine/core/template.h"
#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// Keeps a copy of a template on each of its cells. Its blocks have `hasStartBehaviour`.
class TemplateSpawnerVoxelEvents : public DefaultVoxelEvents {
 public:
  std::shared_ptr<engine::Template> templateToSpawn;
  /// Turns all of them alike, instead of as the cell is.
  bool setRotation = false;
  engine::vec3 eulerRotation{0};
  DESCRIBE(TemplateSpawnerVoxelEvents, DefaultVoxelEvents, templateToSpawn, setRotation,
           eulerRotation)

  const engine::Template* Brings() const override { return templateToSpawn.get(); }
  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
};

}  // namespace Dunmarl
