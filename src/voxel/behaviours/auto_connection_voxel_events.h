// Fences, walls and other blocks that reach out to their neighbours.
#pragma once

#include <vector>

#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// All shapes of a family have the same list of its block ids, in this order: one that stands
/// alone, the end of a line, a straight piece, a corner, one with three neighbours and one with
/// four. Unturned, the end reaches to the right, the corner to the right and back, and three
/// neighbours are all but the one on the left.
class AutoConnectionVoxelEvents : public DefaultVoxelEvents {
 public:
  std::vector<std::uint16_t> blockConnectionsID;
  DESCRIBE(AutoConnectionVoxelEvents, DefaultVoxelEvents, blockConnectionsID)

  /// Gives each cell the shape that joins its neighbours. For cells that are no chunk in the scene.
  static void Connect(ChunkCells& cells);

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  std::uint16_t PlacedAs(std::uint16_t block) const override {
    return blockConnectionsID.empty() ? block : blockConnectionsID.front();
  }

 protected:
  /// The quarter turns of a shape that joins these neighbours: the sum of 4 for the one in front, 8
  /// right, 1 behind and 2 left.
  static std::uint8_t connectionRotate(int neighbors);
  static constexpr int Across = 10, Along = 5;  // two neighbours that face each other
  /// The place in the family's list of the shape that joins them.
  static int ShapeThatJoins(int neighbors);

  struct Joins {
    int count = 0, neighbors = 0;
  };
  bool IsOfFamily(const VoxelInfo& cell) const;
  /// The four cells around, so many levels higher.
  static std::array<VoxelInfo, 4> neighborIndexes(const VoxelInfo& cell, int level);
  Joins CheckLevel(const VoxelInfo& cell, int level) const;

  /// Gives the cell the shape that joins its neighbours.
  virtual void CheckNeighborConnection(const VoxelInfo& cell);
  /// The same for all of the family around it.
  void UpdateNeighbors(const VoxelInfo& cell, int level);
  /// Puts a shape into the cell, by its place in the family's list.
  void SetShape(const VoxelInfo& cell, std::size_t shape, std::uint8_t rotation) const;
};

}  // namespace Dunmarl
