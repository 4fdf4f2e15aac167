#pragma once

#include "voxel/behaviours/auto_connection_voxel_events.h"

namespace Dunmarl {

/// Rails also connect to rails one level higher or lower, with a slope, which is the last id in
/// `blockConnectionsID`. At rotation 0 the slope climbs towards the back. Shapes that the player
/// switches to are listed between the six usual shapes and the slope.
class AutoConnectionRailsVoxelEvents : public AutoConnectionVoxelEvents {
 public:
  /// The block ids that the piece cycles through each time the player rotates it.
  std::vector<std::uint16_t> canSwitchTo;
  /// The directions in which a train can leave the piece at rotation 0: two for each line of track.
  std::vector<engine::vec3> inOutDirections;
  DESCRIBE(AutoConnectionRailsVoxelEvents, AutoConnectionVoxelEvents, canSwitchTo, inOutDirections)

  /// Returns `inOutDirections`, turned by that many quarter turns.
  std::vector<engine::vec3> GetInOutDirections(std::uint8_t rotation) const;

  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;

 protected:
  void CheckNeighborConnection(const VoxelInfo& cell) override;

 private:
  /// Whether the two cells above and the two below are free of rails.
  static bool CheckTopBottomVoxels(const VoxelInfo& cell);
  /// Whether no slope is next to the cell. A slope can't connect to another piece.
  bool CheckIfNotLockedVoxel(const VoxelInfo& cell) const;
  std::uint16_t GetNextElement(std::uint16_t id) const;
};

}  // namespace Dunmarl
