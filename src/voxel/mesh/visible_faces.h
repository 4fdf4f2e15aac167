// Finds out which faces of a chunk's blocks can be seen, whole rows of cells at a time.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "voxel/core/chunk_cells.h"
#include "voxel/types/voxel.h"

namespace Dunmarl {

class VisibleFaces {
 public:
  /// Cells of a row along x, one bit each; so a chunk can be 62 cells wide.
  using Cells = std::uint64_t;

  enum class Rules {
    AllFaces,
    /// Water shows its surface, and where it falls its sides; transparent blocks show nothing.
    /// Posts and plants that stand in water make no hole in it.
    SurfaceOfWater,
  };

  /// What is beside the chunk where none is loaded. Water goes on there.
  enum class Sides { Hidden, Open };

  /// Reads the chunk with the cells around it. Towards chunks that aren't loaded tops are seen,
  /// undersides are not.
  void Find(const ChunkCells& chunk, Rules rules, Sides sides = Sides::Hidden);

  /// For each Facing the cells that show this face.
  using Row = std::array<Cells, 6>;
  const Row& At(int y, int z) const { return faces_[y + std::size_t(side_) * z]; }
  /// Blocks with a mesh of their own, as raw indices; without those that solid blocks enclose.
  const std::vector<int>& Meshes() const { return meshes_; }
  /// The blocks of a row, as they were when Find read them.
  const std::uint16_t* Blocks(int y, int z) const { return &blocks_[Place(0, y, z)]; }
  std::uint16_t Block(int x, int y, int z) const { return blocks_[Place(x, y, z)]; }

 private:
  /// What is in a row of cells, with one more at each end.
  struct Contents {
    /// Of each Transparency. Cells that aren't loaded are solid and transparent: they hide all.
    std::array<Cells, 4> like;
    Cells meshes, clearCubes, ghostMeshes;
    Cells windows;  // neither hide cubes nor water: ice, and what isn't loaded above
    bool byPlace;   // other rows of the same blocks may differ
    Cells operator[](Transparency transparency) const { return like[int(transparency)]; }
  };

  int Place(int x, int y, int z) const { return x + 1 + wide_ * (y + 1 + wide_ * (z + 1)); }
  const Contents& RowAt(int y, int z) const { return rows_[y + 1 + wide_ * (z + 1)]; }
  void ReadRow(int y, int z);
  void AddSpecial(Contents& row, std::uint16_t id, Index at);
  Row Seen(int y, int z) const;
  bool Enclosed(int place) const;

  Rules rules_{};
  Sides sides_{};
  int side_ = 0, wide_ = 0;
  Index corner_;
  std::vector<std::uint16_t> blocks_;
  std::vector<Contents> rows_;
  std::vector<Row> faces_;
  std::vector<int> meshes_;
};

}  // namespace Dunmarl
