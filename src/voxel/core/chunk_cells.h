// The cells of one chunk: a cube of block ids and rotations, with the chunks around it.
//
//   ChunkCells chunk({0, 0, 0}, 16);
//   chunk.SetVoxelSimple(3, 2, 1, 5);
//   chunk.GetVoxel(-1, 5, 5);          // of the chunk to the left, or NotLoaded
//
// Landscapes, meshes and stored texts are made from this alone; no scene is needed.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "voxel/core/index.h"

namespace Dunmarl {

/// Read where no chunk is loaded. No block ever has this id.
inline constexpr std::uint16_t NotLoaded = 65535;

/// A cell is named by x, y and z in 0..SideLength-1, or by its place in the arrays: the raw index
/// x + y * SideLength + z * SideLength².
class ChunkCells {
 public:
  ChunkCells() = default;
  ChunkCells(Index chunkIndex, int sideLength) { Reset(chunkIndex, sideLength); }
  ChunkCells(const ChunkCells&) = delete;
  ChunkCells& operator=(const ChunkCells&) = delete;
  virtual ~ChunkCells() { Unlink(); }

  /// Begins anew with empty cells.
  void Reset(Index chunkIndex, int sideLength);

  std::vector<std::uint16_t> VoxelData;     // block ids; 0 is empty
  std::vector<std::uint8_t> VoxelRotation;  // quarter turns, 0..3; more in free_blocks.h
  Index ChunkIndex;                         // place in the world, counted in chunks
  int SideLength = 0, SquaredSideLength = 0;
  /// In the order of `Faces`; none where no chunk is loaded. Kept by Link and Unlink.
  std::array<ChunkCells*, 6> NeighborChunks{};

  bool Empty = false;            // every cell is 0
  bool VoxelsDone = false;       // the cells are loaded or generated
  bool FlaggedToUpdate = false;  // the mesh is to be made anew in this frame
  bool hasWater = false;
  /// Cells with water lie between these: min x, max x, min z, max z.
  std::array<int, 4> minMaxXZ{};

  /// Call when all cells are written: finds out what is in them, and marks them as done.
  void Finish(std::uint16_t water);
  /// Sets `hasWater` and `minMaxXZ`.
  void FindWater(std::uint16_t water);
  /// The waters of the two are one lake.
  bool WaterCollides(const ChunkCells& other) const;

  /// Makes two chunks neighbours of each other.
  void Link(Direction side, ChunkCells& neighbor);
  void Unlink();

  // Cells of this chunk. Nothing is checked, and no mesh notices.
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

  // Cells around here. Coordinates outside of the chunk lead into its neighbours.
  bool Inside(int x, int y, int z) const {
    auto side = static_cast<unsigned>(SideLength);
    return unsigned(x) < side && unsigned(y) < side && unsigned(z) < side;
  }
  /// The chunk that owns the cell, and the cell's coordinates there. None if it isn't loaded.
  ChunkCells* Walk(int& x, int& y, int& z) const;
  std::uint16_t GetVoxel(int x, int y, int z) const {
    if (Inside(x, y, z)) return GetVoxelSimple(x, y, z);
    const ChunkCells* owner = Walk(x, y, z);
    return owner ? owner->GetVoxelSimple(x, y, z) : NotLoaded;
  }
  std::uint16_t GetVoxel(Index i) const { return GetVoxel(i.x, i.y, i.z); }
  /// 0 where no chunk is loaded.
  std::uint8_t GetVoxelRotation(int x, int y, int z) const;
  std::uint8_t GetVoxelRotation(Index i) const { return GetVoxelRotation(i.x, i.y, i.z); }
  /// Does nothing where no chunk is loaded. With `updateMesh`, every mesh that shows the cell is
  /// made anew at the end of the frame, and the chunk becomes part of the next save.
  void SetVoxel(int x, int y, int z, std::uint16_t data, bool updateMesh, std::uint8_t rotation);
  void SetVoxel(Index i, std::uint16_t data, bool updateMesh, std::uint8_t rotation) {
    SetVoxel(i.x, i.y, i.z, data, updateMesh, rotation);
  }

  /// Flags the neighbours that touch a cell of this chunk.
  void UpdateNeighborsIfNeeded(int x, int y, int z);
  void FlagToUpdate() { FlaggedToUpdate = true; }

  /// Coordinates of a cell in the world. Its centre is there; it reaches 0.5 to each side.
  Index InWorld(int x, int y, int z) const { return ChunkIndex * SideLength + Index(x, y, z); }

  /// Copies the ids with one layer of cells all around: (SideLength + 2)³ of them, in the same
  /// order. The edges of that cube, which touch no face of a cell here, are NotLoaded.
  void CopyWithBorder(std::vector<std::uint16_t>& out) const;
};

}  // namespace Dunmarl
