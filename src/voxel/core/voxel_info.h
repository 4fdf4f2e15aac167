// A handle to one cell of the world.
#pragma once

#include <optional>
#include <string>

#include "engine/core/ref.h"
#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

class Chunk;
class Voxel;

/// Refers to one cell of a loaded chunk. It is empty (`if (cell)` is false) if the chunk wasn't
/// loaded or has been unloaded. Its functions are safe to call when it is empty, except for
/// rawIndex.
///
///   void OnBlockDestroy(const VoxelInfo& cell) override {
///     if (VoxelInfo above = cell.Next(Direction::up)) ...
struct VoxelInfo {
  engine::Ref<Chunk> chunk;
  Index index;  // the cell's coordinates in `chunk`
  /// The cell in front of the face that a raycast hit, in the coordinates of `chunk`; it may lie
  /// one step outside. None if no raycast found this cell.
  std::optional<Index> adjacentIndex;

  VoxelInfo() = default;
  /// Refers to the cell at `index` in the coordinates of `chunk`. If that lies outside the chunk,
  /// the handle refers to a neighbouring chunk, or is empty if that isn't loaded.
  VoxelInfo(Index index, const Chunk& chunk);
  VoxelInfo(Index index, Index adjacentIndex, const Chunk& chunk);

  explicit operator bool() const { return chunk != nullptr; }
  bool operator==(const VoxelInfo& o) const { return chunk == o.chunk && index == o.index; }

  /// Returns the next cell in that direction, which may be in another chunk.
  VoxelInfo Next(Direction direction) const;
  /// Returns the cell in front of the face that a raycast hit; empty if no raycast found this cell.
  VoxelInfo Adjacent() const;

  /// The cell's index in the chunk's arrays. The handle must not be empty.
  int rawIndex() const;
  /// Returns the block id, or NotLoaded if the handle is empty.
  std::uint16_t GetVoxel() const;
  std::uint8_t GetVoxelRotation() const;
  Voxel& GetVoxelType() const;
  std::uint16_t GetAdjacentVoxel() const { return Adjacent().GetVoxel(); }
  Voxel& GetAdjacentVoxelType() const { return Adjacent().GetVoxelType(); }
  /// Writes a block id into the cell and resets its rotation.
  void SetVoxel(std::uint16_t data, bool updateMesh) const;
  /// The block's yaw in the world: its type's own rotation plus the cell's.
  float GetVoxelFinalRotationInDegrees() const;
  /// The cell's centre in the world; the origin if the handle is empty.
  engine::vec3 Position() const;

  /// Returns a text for logs, such as "[VoxelInfo: index=5,7,11]".
  std::string ToString() const;
  /// Returns a key that is unique in the world, such as "0,0,-1|3,0,-2|5,7,11": region, chunk and
  /// cell. Stored records use it.
  std::string GetGlobalIndex() const;
  static std::string GetGlobalIndex(const ChunkCells& chunk, Index index);
};

}  // namespace Dunmarl
