/*
 * On each physics step, looks up the cell at the object's position and tells its block's behaviour
 * whether the object has just entered or stays.
 */
#include "voxel/behaviours/collider_events_sender.h"

#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(ColliderEventsSender)

void ColliderEventsSender::OnPhysicsStep() {
  VoxelInfo cell = Engine::PositionToVoxelInfo(Owner().Position());
  if (!cell) return;
  bool stays = cell == last_;
  // Stored even for a block without behaviour, so that coming back from there counts as entering.
  last_ = cell;
  auto* behaviour = VoxelEventsInstancesCache::GetInstanceForVoxelId(cell.GetVoxel());
  if (!behaviour) return;
  if (stays)
    behaviour->OnBlockStay(Owner(), cell);
  else
    behaviour->OnBlockEnter(Owner(), cell);
}

}  // namespace Dunmarl
