// Blocks for building cost nothing, so nothing falls out of them: else a trunk that is placed and
// dug again would be wood without end. What grew there, and what was made, gives its resource.
#pragma once

#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// Beside the quarter turns in ChunkCells::VoxelRotation, and so stored with the cell.
inline constexpr std::uint8_t FreeBlockMark = 4;

/// For whoever has put a block there for nothing. Forgotten as soon as another one is there.
void MarkAsFree(const VoxelInfo& cell);
bool IsFree(const VoxelInfo& cell);

}  // namespace Dunmarl
