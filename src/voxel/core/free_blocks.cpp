/*
 * Keeps the free mark in bit 2 of the rotation byte, above the two bits that GetVoxelRotation
 * returns.
 */
#include "voxel/core/free_blocks.h"

#include "voxel/core/chunk.h"

namespace Dunmarl {

void MarkAsFree(const VoxelInfo& cell) {
  if (cell) cell.chunk->VoxelRotation[cell.rawIndex()] |= FreeBlockMark;
}

bool IsFree(const VoxelInfo& cell) {
  return cell && cell.chunk->VoxelRotation[cell.rawIndex()] & FreeBlockMark;
}

}  // namespace Dunmarl
