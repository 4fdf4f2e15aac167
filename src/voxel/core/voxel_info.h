// A cell that can be passed around.
#pragma once

#include <optional>
#include <string>

#include "engine/core/ref.h"
#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

class Chunk;
class Voxel;

/// One cell of a loaded chunk. Reads as none (`if (cell)`) when it was never loaded, and once its
/// chunk is gone; everything else may be asked of none too.
///
///   void OnBlockDestroy(const VoxelInfo& cell) override {
///     if (VoxelInfo above = cell.Next(Direction::up)) ...
struct VoxelInfo {
  engine::Ref<Chunk> chunk;
  Index index;  // inside of `chunk`
  /// The cell before the face that a ray hit, seen from `chunk`: it may lie one step outside. None
  /// if the cell was not found by a ray.
  std::optional<Index> adjacentIndex;

  VoxelInfo() = default;
  /// The indices may lie outside of the chunk: the cell then belongs to a neighbour, or is none.
  VoxelInfo(Index index, const Chunk& chunk);
  VoxelInfo(Index index, Index adjacentIndex, const Chunk& chunk);

  explicit operator bool() const { return chunk != nullptr; }
  bool operator==(const VoxelInfo& o) const { return chunk == o.chunk && index == o.index; }

  /// The cell one step away, in whichever chunk.
  VoxelInfo Next(Direction direction) const;
  /// The cell at `adjacentIndex`.
  VoxelInfo Adjacent() const;

  /// Place in the chunk's arrays. Not for none.
  int rawIndex() const;
  /// NotLoaded for none.
  std::uint16_t GetVoxel() const;
  std::uint8_t GetVoxelRotation() const;
  Voxel& GetVoxelType() const;
  std::uint16_t GetAdjacentVoxel() const { return Adjacent().GetVoxel(); }
  Voxel& GetAdjacentVoxelType() const { return Adjacent().GetVoxelType(); }
  /// Writes the cell with the rotation 0.
  void SetVoxel(std::uint16_t data, bool updateMesh) const;
  /// How the block is turned in the world: its type's own turn and the cell's.
  float GetVoxelFinalRotationInDegrees() const;
  /// The cell's centre in the world.
  engine::vec3 Position() const;

  /// "[VoxelInfo: index=5,7,11]"
  std::string ToString() const;
  /// "0,0,-1|3,0,-2|5,7,11": region, chunk and cell. No other cell of the world has it, and stored
  /// records use it.
  std::string GetGlobalIndex() const;
  static std::string GetGlobalIndex(const ChunkCells& chunk, Index index);
};

}  // namespace Dunmarl
