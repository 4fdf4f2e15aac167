// Building blocks are free, so they must drop nothing: otherwise placing and digging a trunk would
// give endless wood. Only generated and crafted blocks drop resources.
#pragma once

#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// The bit in ChunkCells::VoxelRotation that marks a block that cost the player nothing, and so
/// drops nothing when dug. It is saved with the cell.
inline constexpr std::uint8_t FreeBlockMark = 4;

/// Marks the cell's block as having cost the player nothing, so that digging it drops nothing.
/// Voxel::ChangeBlock keeps the mark; SetVoxel clears it.
void MarkAsFree(const VoxelInfo& cell);
bool IsFree(const VoxelInfo& cell);

}  // namespace Dunmarl
