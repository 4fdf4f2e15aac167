#pragma once

#include "voxel/behaviours/auto_connection_voxel_events.h"

namespace Dunmarl {

/// Rails also join those one level higher or lower, by a slope: the last of the family's list.
/// Unturned, it climbs towards the back. Between the six shapes of every family and the slope may
/// stand others, which the player switches to.
class AutoConnectionRailsVoxelEvents : public AutoConnectionVoxelEvents {
 public:
  /// What the piece becomes, one after the other, each time the player turns it.
  std::vector<std::uint16_t> canSwitchTo;
  /// Where a train can leave the unturned piece; two more for each line that crosses the first.
  std::vector<engine::vec3> inOutDirections;
  DESCRIBE(AutoConnectionRailsVoxelEvents, AutoConnectionVoxelEvents, canSwitchTo, inOutDirections)

  /// The same for a cell with that rotation.
  std::vector<engine::vec3> GetInOutDirections(std::uint8_t rotation) const;

  bool OnBlockPlace(const VoxelInfo& cell) override;
  void OnBlockDestroy(const VoxelInfo& cell) override;
  void OnBlockRotate(const VoxelInfo& cell) override;

 protected:
  void CheckNeighborConnection(const VoxelInfo& cell) override;

 private:
  /// No rails stand up to two cells above or below.
  static bool CheckTopBottomVoxels(const VoxelInfo& cell);
  /// No slope is near, which could not join one more.
  bool CheckIfNotLockedVoxel(const VoxelInfo& cell) const;
  std::uint16_t GetNextElement(std::uint16_t id) const;
};

}  // namespace Dunmarl
