// Fences, walls and other blocks that change shape to connect to their neighbours.
#pragma once

#include <vector>

#include "voxel/behaviours/voxel_events.h"

namespace Dunmarl {

/// The behaviour of a block that changes shape to join its neighbours, such as a fence. The blocks
/// that are its shapes form a family. Each lists the family's ids in `blockConnectionsID`, in this
/// order: alone, end, straight, corner, three neighbours, four neighbours. At rotation 0 the end
/// connects to the right, the corner to the right and back, and the three-way piece to all sides
/// but the left.
class AutoConnectionVoxelEvents : public DefaultVoxelEvents {
 public:
  std::vector<std::uint16_t> blockConnectionsID;
  DESCRIBE(AutoConnectionVoxelEvents, DefaultVoxelEvents, blockConnectionsID)

  /// Gives every connecting block in `cells` the shape that joins its neighbours on the same level.
  /// Meant for cells that aren't a loaded chunk, such as a blueprint's preview.
  static void Connect(ChunkCells& cells);

  void OnBlockRebuilded(Chunk& chunk, int x, int y, int z) override;
  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  std::uint16_t PlacedAs(std::uint16_t block) const override {
    return blockConnectionsID.empty() ? block : blockConnectionsID.front();
  }

 protected:
  /// Returns the rotation of the shape that connects to `neighbors`, a bit mask: 4 front, 8 right,
  /// 1 back, 2 left.
  static std::uint8_t connectionRotate(int neighbors);
  /// Bit masks of neighbours, as for connectionRotate: `Across` is left and right, `Along` is front
  /// and back.
  static constexpr int Across = 10, Along = 5;
  /// Returns the index in `blockConnectionsID` of the shape that connects to `neighbors`, a bit
  /// mask as for connectionRotate.
  static int ShapeThatJoins(int neighbors);

  struct Joins {
    int count = 0, neighbors = 0;
  };
  bool IsInFamily(const VoxelInfo& cell) const;
  /// Returns the cells in front of, right of, behind and left of `cell`, `level` cells higher.
  static std::array<VoxelInfo, 4> neighborIndexes(const VoxelInfo& cell, int level);
  Joins CheckLevel(const VoxelInfo& cell, int level) const;

  /// Gives the cell the shape that joins its neighbours.
  virtual void CheckNeighborConnection(const VoxelInfo& cell);
  /// Updates the shapes of the connecting blocks of this family around the position `level` cells
  /// above `cell`.
  void UpdateConnections(const VoxelInfo& cell, int level);
  /// Writes a shape into the cell; `shape` is an index into `blockConnectionsID`.
  void SetShape(const VoxelInfo& cell, std::size_t shape, std::uint8_t rotation) const;
};

}  // namespace Dunmarl
