/*
 * Attaches a new copy of a template at each rebuild and turns it afterwards.
 */
#include "voxel/behaviours/template_spawner_voxel_events.h"

#include "ports/on_cell.h"

namespace Dunmarl {

REGISTER_COMPONENT(TemplateSpawnerVoxelEvents)

void TemplateSpawnerVoxelEvents::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  if (!templateToSpawn) return;
  VoxelInfo cell({x, y, z}, chunk);
  engine::Object& object = Attach(*templateToSpawn, cell);
  // A fixed rotation wins. Otherwise the cell's rotation applies, unless the copy's root has an
  // OnCell.
  if (setRotation)
    object.SetAngles(eulerRotation);
  else if (!object.Get<OnCell>())
    object.SetAngles({0, cell.GetVoxelFinalRotationInDegrees(), 0});
}

}  // namespace Dunmarl
