/*
 * Shows a door as open or closed through its cell's rotation, while the chunk remembers its state
 * and its closed rotation. Placing starts that record, rotating replaces it and destroying removes
 * it.
 */
#include "voxel/behaviours/voxel_door_open_close.h"

#include "ports/drops.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

namespace Dunmarl {

REGISTER_COMPONENT(VoxelDoorOpenClose)

void VoxelDoorOpenClose::PerformDoorAction(const VoxelInfo& cell) {
  if (!cell) return;
  // This must run before the block turns, because it creates a missing record from the cell's
  // current rotation. A door closed at 3 opens to 0 and returns to 3.
  bool closed = cell.chunk->OpenDoor(cell.rawIndex());
  Voxel::ChangeBlock(
      cell, cell.GetVoxel(),
      closed ? cell.chunk->GetDoorBasicRoot(cell.rawIndex()) : (cell.GetVoxelRotation() + 1) % 4);
}

void VoxelDoorOpenClose::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  if (doorColliderTemplate) Attach(*doorColliderTemplate, VoxelInfo({x, y, z}, chunk));
}

bool VoxelDoorOpenClose::OnMouseDown(int mouseButton, const VoxelInfo& cell) {
  if (mouseButton == AddButton) PerformDoorAction(cell);
  if (mouseButton == DigButton) Voxel::DestroyBlock(cell);
  return false;  // no item of the inventory is used up
}

bool VoxelDoorOpenClose::OnBlockPlace(const VoxelInfo& cell) {
  cell.chunk->AddDoor(cell.rawIndex(), cell.GetVoxelRotation());
  return true;
}

void VoxelDoorOpenClose::OnBlockDestroy(const VoxelInfo& cell) {
  cell.chunk->ForgetDoor(cell.rawIndex());
  if (!IsFree(cell)) Drops::get().Spawn(cell.GetVoxel(), cell.Position());
}

void VoxelDoorOpenClose::OnBlockRotate(const VoxelInfo& cell) {
  if (!cell) return;
  // Without this, an open door would turn from its open rotation: one closed at 1 and open at 2
  // would end at 3 instead of 2.
  cell.chunk->CloseLogicDoor(cell.rawIndex());
  std::uint8_t rotation = (cell.GetVoxelRotation() + 1) % 4;
  Voxel::ChangeBlock(cell, cell.GetVoxel(), rotation);
  cell.chunk->ChangeDoorBasicRoot(cell.rawIndex(), rotation);
}

}  // namespace Dunmarl
