// The cells of one chunk: a cube of block ids and rotations, with the chunks around it.
//
//   ChunkCells chunk({0, 0, 0}, 16);
//   chunk.SetVoxelSimple(3, 2, 1, 5);
//   chunk.GetVoxel(-1, 5, 5);          // a cell of the chunk to the left, or NotLoaded
//
// Terrain generation, meshing and storing need only this class, and no scene.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "voxel/core/index.h"

namespace Dunmarl {

/// The block id that is returned for a cell whose chunk isn't loaded. No block has this id.
inline constexpr std::uint16_t NotLoaded = 65535;

/// A cell is addressed by x, y and z in 0..SideLength-1, or by its index in the arrays: the raw
/// index x + y * SideLength + z * SideLength².
class ChunkCells {
 public:
  ChunkCells() = default;
  ChunkCells(Index chunkIndex, int sideLength) { Reset(chunkIndex, sideLength); }
  ChunkCells(const ChunkCells&) = delete;
  ChunkCells& operator=(const ChunkCells&) = delete;
  virtual ~ChunkCells() { Unlink(); }

  /// Moves the chunk to another index and empties all its cells.
  void Reset(Index chunkIndex, int sideLength);

  std::vector<std::uint16_t> VoxelData;  // block ids; 0 is empty
  /// Each cell's quarter turns, 0..3, plus the bit FreeBlockMark.
  std::vector<std::uint8_t> VoxelRotation;
  Index ChunkIndex;  // the chunk's position, counted in chunks
  int SideLength = 0, SquaredSideLength = 0;
  /// The adjacent chunks in the order of `Faces`; null where none is loaded. Link and Unlink
  /// maintain it.
  std::array<ChunkCells*, 6> NeighborChunks{};

  bool Empty = false;  // the chunk held no block when Finish ran, and SetVoxel has added none since
  bool VoxelsDone = false;       // the cells are loaded or generated
  bool FlaggedToUpdate = false;  // the mesh will be rebuilt in this frame
  bool hasWater = false;
  /// The bounds of the cells that hold water: min x, max x, min z, max z.
  std::array<int, 4> minMaxXZ{};

  /// Marks the cells as complete (`VoxelsDone`), and computes `Empty`, `hasWater` and `minMaxXZ`.
  /// `water` is the block id of water.
  void Finish(std::uint16_t water);
  /// Searches the cells for the block id `water`, and sets `hasWater` and `minMaxXZ`.
  void FindWater(std::uint16_t water);
  /// Whether the bounding rectangles of the two chunks' water touch or overlap, seen from above.
  bool WaterCollides(const ChunkCells& other) const;

  /// Makes two chunks neighbours of each other.
  void Link(Direction side, ChunkCells& neighbor);
  void Unlink();

  // Cells of this chunk. These don't check bounds, and don't rebuild the mesh.
  int indexToRawIndex(Index i) const { return RawIndex(i.x, i.y, i.z); }
  int RawIndex(int x, int y, int z) const { return x + y * SideLength + z * SquaredSideLength; }
  Index IndexOf(int rawIndex) const {
    return {rawIndex % SideLength, rawIndex / SideLength % SideLength,
            rawIndex / SquaredSideLength};
  }
  std::uint16_t GetVoxelSimple(int rawIndex) const { return VoxelData[rawIndex]; }
  std::uint16_t GetVoxelSimple(int x, int y, int z) const { return VoxelData[RawIndex(x, y, z)]; }
  std::uint8_t GetVoxelRotationSimple(int rawIndex) const { return VoxelRotation[rawIndex]; }
  void SetVoxelSimple(int rawIndex, std::uint16_t data) { VoxelData[rawIndex] = data; }
  void SetVoxelSimple(int x, int y, int z, std::uint16_t data) {
    VoxelData[RawIndex(x, y, z)] = data;
  }
  void SetRotation(int rawIndex, std::uint8_t rotation) { VoxelRotation[rawIndex] = rotation; }
  void SetRotation(int x, int y, int z, std::uint8_t rotation) {
    VoxelRotation[RawIndex(x, y, z)] = rotation;
  }

  // Cells of this chunk or its neighbours: coordinates may lie outside the chunk.
  bool Inside(int x, int y, int z) const {
    auto side = static_cast<unsigned>(SideLength);
    return unsigned(x) < side && unsigned(y) < side && unsigned(z) < side;
  }
  /// Returns the chunk that owns the cell, or null if it isn't loaded, and rewrites the coordinates
  /// to that chunk's.
  ChunkCells* Walk(int& x, int& y, int& z) const;
  std::uint16_t GetVoxel(int x, int y, int z) const {
    if (Inside(x, y, z)) return GetVoxelSimple(x, y, z);
    const ChunkCells* owner = Walk(x, y, z);
    return owner ? owner->GetVoxelSimple(x, y, z) : NotLoaded;
  }
  std::uint16_t GetVoxel(Index i) const { return GetVoxel(i.x, i.y, i.z); }
  /// Returns the cell's quarter turns; 0 where no chunk is loaded.
  std::uint8_t GetVoxelRotation(int x, int y, int z) const;
  std::uint8_t GetVoxelRotation(Index i) const { return GetVoxelRotation(i.x, i.y, i.z); }
  /// Writes the block id `data` and a rotation into a cell; does nothing where no chunk is loaded.
  /// With `updateMesh`, every mesh that shows the cell is rebuilt at the end of the frame, and the
  /// chunk is included in the next save.
  void SetVoxel(int x, int y, int z, std::uint16_t data, bool updateMesh, std::uint8_t rotation);
  void SetVoxel(Index i, std::uint16_t data, bool updateMesh, std::uint8_t rotation) {
    SetVoxel(i.x, i.y, i.z, data, updateMesh, rotation);
  }

  /// Flags for a mesh rebuild the neighbouring chunks that touch this cell.
  void UpdateNeighborsIfNeeded(int x, int y, int z);
  void FlagToUpdate() { FlaggedToUpdate = true; }

  /// Converts a cell's coordinates to the world position of its centre. A cell reaches 0.5 units to
  /// each side.
  Index InWorld(int x, int y, int z) const { return ChunkIndex * SideLength + Index(x, y, z); }

  /// Copies the block ids into `out` with a border of one cell from the neighbours: (SideLength +
  /// 2)³ ids, x fastest, then y, then z. The cube's edges, and the borders of missing neighbours,
  /// are NotLoaded.
  void CopyWithBorder(std::vector<std::uint16_t>& out) const;
};

}  // namespace Dunmarl
