// Water that runs into empty cells.
#pragma once

#include <functional>
#include <vector>

#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

/// A flood fill for the sea. It spreads to every empty cell beside or below the water, never
/// upwards, and stops at unloaded chunks.
class WaterFlow {
 public:
  /// Adds a cell that already holds water as a source of the flood.
  void Start(ChunkCells& chunk, Index cell) { edge_.push_back({&chunk, cell}); }
  /// Continues the flood: writes the block id `water` into empty cells until about `cells` are
  /// filled (up to four more) or none is left.
  void Run(std::uint16_t water, int cells);
  bool Running() const { return !edge_.empty(); }
  /// Drops the flood's references to a chunk. Call it before the chunk is destroyed.
  void Forget(const ChunkCells& chunk);

 private:
  struct Cell {
    ChunkCells* chunk;
    Index index;
  };
  std::vector<Cell> edge_;  // flooded cells whose neighbours were not looked at yet
};

/// Lets a small amount of water flow from a cell like a brook: downwards, and sideways to the
/// nearest drop. It fills small hollows, and ends in a puddle on flat ground. Cells for whose block
/// `giveWay` returns true count as empty.
void RunDown(ChunkCells& chunk, Index cell, std::uint16_t water,
             const std::function<bool(std::uint16_t)>& giveWay);

/// Whether water is beside or above the cell, and would flow in if the cell were empty.
bool IsInWater(const ChunkCells& chunk, Index cell, std::uint16_t water);
/// Whether the cell is water of a lake or sea: more than 200 connected cells on its level hold the
/// block id `water`.
bool IsWideWater(const ChunkCells& chunk, Index cell, std::uint16_t water);

}  // namespace Dunmarl
