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
  /// A bit mask of the cells in a row along x. With one border cell at each end, a chunk can be at
  /// most 62 cells wide.
  using Cells = std::uint64_t;

  enum class Rules {
    AllFaces,
    /// Water shows only its surface and the sides of waterfalls, and transparent blocks show no
    /// faces. Posts and plants that stand in water leave no hole in its surface.
    SurfaceOfWater,
  };

  /// Whether side faces towards an unloaded neighbouring chunk are hidden or drawn. With
  /// Rules::SurfaceOfWater, those of water are never drawn.
  enum class Sides { Hidden, Open };

  /// Computes the visible faces from the chunk and the cells around it. Towards unloaded chunks,
  /// top faces are visible and bottom faces aren't.
  void Find(const ChunkCells& chunk, Rules rules, Sides sides = Sides::Hidden);

  /// For each Facing, the cells of a row whose face in that direction is visible.
  using Row = std::array<Cells, 6>;
  const Row& At(int y, int z) const { return faces_[y + std::size_t(side_) * z]; }
  /// The raw indices of the blocks with a custom mesh, except those enclosed by solid blocks.
  const std::vector<int>& Meshes() const { return meshes_; }
  /// The block ids of the row of cells along x at (y, z), as they were when Find read them.
  const std::uint16_t* Blocks(int y, int z) const { return &blocks_[BlockIndex(0, y, z)]; }
  std::uint16_t Block(int x, int y, int z) const { return blocks_[BlockIndex(x, y, z)]; }

 private:
  /// Bit masks that classify a row of cells, including one border cell at each end.
  struct Contents {
    /// A mask for each Transparency. Unloaded cells are in both the solid and the transparent mask,
    /// so they hide every face.
    std::array<Cells, 4> byTransparency;
    Cells meshes, clearCubes, ghostMeshes;
    /// The cells that hide no face of a neighbouring cube or water: ice, and unloaded cells above
    /// the chunk.
    Cells hidesNothing;
    /// True if the look of a block in this row depends on its position, so an identical row can't
    /// reuse these masks.
    bool dependsOnPosition;
    Cells operator[](Transparency transparency) const { return byTransparency[int(transparency)]; }
  };

  int BlockIndex(int x, int y, int z) const {
    return x + 1 + paddedSide_ * (y + 1 + paddedSide_ * (z + 1));
  }
  const Contents& RowAt(int y, int z) const { return rows_[y + 1 + paddedSide_ * (z + 1)]; }
  void ReadRow(int y, int z);
  void AddSpecial(Contents& row, std::uint16_t id, Index at);
  Row FindRow(int y, int z) const;
  bool Enclosed(int index) const;

  Rules rules_{};
  Sides sides_{};
  int side_ = 0, paddedSide_ = 0;  // the chunk's width in cells, without and with the border
  Index corner_;
  std::vector<std::uint16_t> blocks_;
  std::vector<Contents> rows_;
  std::vector<Row> faces_;
  std::vector<int> meshes_;
};

}  // namespace Dunmarl
