#pragma once

#include "voxel/behaviours/auto_connection_voxel_events.h"

namespace Dunmarl {

/// The behaviour of rails, which change shape to join their neighbours. A rail joins one a level
/// higher with a slope: the last id in `blockConnectionsID`, which climbs towards the back at
/// rotation 0. Shapes that the player switches to are listed between the six shapes of the base
/// class and the slope.
class AutoConnectionRailsVoxelEvents : public AutoConnectionVoxelEvents {
 public:
  /// The block ids that this rail cycles through, one step each time the player rotates it.
  std::vector<std::uint16_t> canSwitchTo;
  /// The directions in which a train can leave the piece at rotation 0: two for each line of track.
  std::vector<engine::vec3> inOutDirections;
  DESCRIBE(AutoConnectionRailsVoxelEvents, AutoConnectionVoxelEvents, canSwitchTo, inOutDirections)

  /// Returns `inOutDirections`, turned by `rotation` quarter turns.
  std::vector<engine::vec3> GetInOutDirections(std::uint8_t rotation) const;

  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;

 protected:
  void CheckNeighborConnection(const VoxelInfo& cell) override;

 private:
  /// Whether the two cells above `cell` and the two below it are free of rails.
  static bool CheckTopBottomVoxels(const VoxelInfo& cell);
  /// Whether the cell has no slope beside it, on its own level or one higher or lower. No rail can
  /// be placed next to a slope.
  bool CheckIfNotLockedVoxel(const VoxelInfo& cell) const;
  std::uint16_t GetNextElement(std::uint16_t id) const;
};

}  // namespace Dunmarl
