// Water that runs into empty cells.
#pragma once

#include <functional>
#include <vector>

#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

/// The sea comes in: it reaches every empty cell beside it or below, and goes on from there; never
/// up. It stops where no chunk is loaded.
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

/// Little water runs on from a cell that holds it: down, and by the shortest way to the next brink,
/// as a brook. Small hollows on the way are filled, and on open ground it ends in a puddle. Cells
/// whose blocks `giveWay` count as empty.
void RunDown(ChunkCells& chunk, Index cell, std::uint16_t water,
             const std::function<bool(std::uint16_t)>& giveWay);

/// Water stands beside the cell or above it, and runs in as soon as nothing keeps it out.
bool IsInWater(const ChunkCells& chunk, Index cell, std::uint16_t water);
/// The cell belongs to a wide water: more than anybody pours out by hand.
bool IsWideWater(const ChunkCells& chunk, Index cell, std::uint16_t water);

}  // namespace Dunmarl
