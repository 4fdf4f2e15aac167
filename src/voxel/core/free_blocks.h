// Building blocks are free, so they must drop nothing: otherwise placing and digging a trunk would
// give endless wood. Only generated and crafted blocks drop resources.
#pragma once

#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// The bit in ChunkCells::VoxelRotation that marks a free block. It is stored with the cell.
inline constexpr std::uint8_t FreeBlockMark = 4;

/// Call after placing a block that cost nothing. Writing another block to the cell clears the mark.
void MarkAsFree(const VoxelInfo& cell);
bool IsFree(const VoxelInfo& cell);

}  // namespace Dunmarl
