// Water that runs into empty cells.
#pragma once

#include <vector>

#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

/// From a cell with water, water reaches every empty cell beside it or below, and goes on from
/// there; never up. It stops where no chunk is loaded.
class WaterFlow {
 public:
  /// From a cell that holds water already.
  void Start(ChunkCells& chunk, Index cell) { edge_.push_back({&chunk, cell}); }
  /// Fills up to so many cells with the block.
  void Run(std::uint16_t water, int cells);
  bool Running() const { return !edge_.empty(); }
  /// Call before a chunk goes.
  void Forget(const ChunkCells& chunk);

 private:
  struct Cell {
    ChunkCells* chunk;
    Index index;
  };
  std::vector<Cell> edge_;  // cells whose neighbours were not looked at yet
};

}  // namespace Dunmarl
