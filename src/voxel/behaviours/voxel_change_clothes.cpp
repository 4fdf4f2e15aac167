/*
 * Keeps a collider object on the block's cell, and lets the block be dug and rotated. Nothing can
 * be built against it, because only the dig button is handled.
 */
#include "voxel/behaviours/voxel_change_clothes.h"

#include "ports/drops.h"
#include "voxel/core/engine.h"
#include "voxel/core/free_blocks.h"

namespace Dunmarl {

REGISTER_COMPONENT(VoxelChangeClothes)

void VoxelChangeClothes::OnBlockRebuilded(Chunk& chunk, int x, int y, int z) {
  if (changeRoomColliderTemplate) Attach(*changeRoomColliderTemplate, VoxelInfo({x, y, z}, chunk));
}

bool VoxelChangeClothes::OnMouseDown(int mouseButton, const VoxelInfo& cell) {
  if (mouseButton == DigButton) Voxel::DestroyBlock(cell);
  return false;
}

void VoxelChangeClothes::OnBlockDestroy(const VoxelInfo& cell) {
  // The loot appears in the cell itself, without a random offset.
  if (!IsFree(cell)) Drops::get().Spawn(cell.GetVoxel(), cell.Position());
}

void VoxelChangeClothes::OnBlockRotate(const VoxelInfo& cell) {
  Voxel::ChangeBlock(cell, cell.GetVoxel(), (cell.GetVoxelRotation() + 1) % 4);
}

}  // namespace Dunmarl
