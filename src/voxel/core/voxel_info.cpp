/*
 * Reads and changes one cell through its chunk and its index in that chunk. The constructors
 * settle both with Walk, and Next and Adjacent construct new cells the same way, so a step may
 * leave the chunk. Without a chunk, reads return defaults such as NotLoaded, and SetVoxel does
 * nothing.
 */
#include "voxel/core/voxel_info.h"

#include "engine/core/log.h"
#include "voxel/core/engine.h"
#include "voxel/store/region.h"

namespace Dunmarl {

VoxelInfo::VoxelInfo(Index index, const Chunk& from) : index(index) {
  // Walk gets the member, not the parameter of the same name, because it may change the
  // coordinates.
  chunk = static_cast<Chunk*>(from.Walk(this->index.x, this->index.y, this->index.z));
}

VoxelInfo::VoxelInfo(Index index, Index adjacentIndex, const Chunk& from) : VoxelInfo(index, from) {
  // Shifts the neighbour as Walk shifted the cell: if x went from -1 to 15, an adjacent -2 becomes
  // 14.
  this->adjacentIndex = adjacentIndex + (this->index - index);
}

VoxelInfo VoxelInfo::Next(Direction direction) const {
  return chunk ? VoxelInfo(index.GetAdjacentIndex(direction), *chunk) : VoxelInfo();
}

VoxelInfo VoxelInfo::Adjacent() const {
  return chunk && adjacentIndex ? VoxelInfo(*adjacentIndex, *chunk) : VoxelInfo();
}

// Needs a chunk, so callers test for one first.
int VoxelInfo::rawIndex() const { return chunk->indexToRawIndex(index); }

std::uint16_t VoxelInfo::GetVoxel() const {
  return chunk ? chunk->GetVoxelSimple(rawIndex()) : NotLoaded;
}

std::uint8_t VoxelInfo::GetVoxelRotation() const {
  // The mask drops FreeBlockMark: a stored 6 gives rotation 2.
  return chunk ? chunk->GetVoxelRotationSimple(rawIndex()) & 3 : 0;
}

Voxel& VoxelInfo::GetVoxelType() const { return Engine::GetVoxelType(GetVoxel()); }

void VoxelInfo::SetVoxel(std::uint16_t data, bool updateMesh) const {
  if (chunk) chunk->SetVoxel(index, data, updateMesh, 0);
}

float VoxelInfo::GetVoxelFinalRotationInDegrees() const {
  return RotationsUtility::MeshRotationToDegrees(
      RotationsUtility::RotateMeshRotation(GetVoxelRotation(), GetVoxelType().VRotation));
}

engine::vec3 VoxelInfo::Position() const {
  return chunk ? chunk->VoxelIndexToPosition(index) : engine::vec3(0);
}

std::string VoxelInfo::ToString() const { return "[VoxelInfo: index=" + index.ToString() + "]"; }

std::string VoxelInfo::GetGlobalIndex() const {
  return chunk ? GetGlobalIndex(*chunk, index) : std::string();
}

std::string VoxelInfo::GetGlobalIndex(const ChunkCells& chunk, Index index) {
  return engine::Join(Region::GetParentRegion(chunk.ChunkIndex).ToString(), "|",
                      chunk.ChunkIndex.ToString(), "|", index.ToString());
}

}  // namespace Dunmarl
