// Blocks that the player sits on.
#pragma once

#include "interactive/interactive_object.h"
#include "voxel/behaviours/voxel_events.h"

/// The behaviour of a block that the player sits down on with the use key, such as a chair or a
/// bench.
class SeatVoxelEvents : public Dunmarl::DefaultVoxelEvents, public UsableBlock {
 public:
  engine::vec3 seat{0};  // the position of the seated player's hips, relative to the block's centre
  DESCRIBE(SeatVoxelEvents, DefaultVoxelEvents, seat)

  void OnUse(const Dunmarl::VoxelInfo& cell) override;
};

/// One half of a bed, which fills two cells. The half that the inventory lists is placed nearer to
/// the player, and the other behind it. Both are placed and removed together.
class BedVoxelEvents : public SeatVoxelEvents {
 public:
  std::uint16_t otherHalf = 0;
  DESCRIBE(BedVoxelEvents, SeatVoxelEvents, otherHalf)

  bool OnBlockPlace(const Dunmarl::VoxelInfo& cell) override;
  void OnBlockDestroy(const Dunmarl::VoxelInfo& cell) override;
  void OnBlockRotate(const Dunmarl::VoxelInfo& cell) override;
  std::uint16_t PlacedAs(std::uint16_t block) const override;

 private:
  Dunmarl::VoxelInfo Other(const Dunmarl::VoxelInfo& cell) const;
  /// Places the bed's other half, trying the quarter turns from `rotation` on until it has room;
  /// this half is turned to match. Returns false if it has room nowhere.
  bool LayDown(const Dunmarl::VoxelInfo& cell, int rotation) const;
  void TakeOther(const Dunmarl::VoxelInfo& cell) const;
  /// Whether the bed must drop nothing: it is marked as free of cost, or one half was built by an
  /// unfinished blueprint.
  bool CostNothing(const Dunmarl::VoxelInfo& cell) const;
};
