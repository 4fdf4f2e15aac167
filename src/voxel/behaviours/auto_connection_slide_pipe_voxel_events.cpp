#include "voxel/behaviours/auto_connection_rails_voxel_events.h"

namespace Dunmarl {

/// The behaviour of pipes that players slide through. They connect like rails, but don't branch.
class AutoConnectionSlidePipeVoxelEvents : public AutoConnectionRailsVoxelEvents {
 public:
  /// A pipe can't be placed if a pipe beside it would then have this many pipes around it.
  int limit = 3;
  DESCRIBE(AutoConnectionSlidePipeVoxelEvents, AutoConnectionRailsVoxelEvents, limit)

  bool OnBlockPlace(const VoxelInfo& cell) override {
    return CanBePlaced(cell) && AutoConnectionRailsVoxelEvents::OnBlockPlace(cell);
  }

 private:
  int GetConnectionInfo(const VoxelInfo& cell) const {
    return CheckLevel(cell, -1).count + CheckLevel(cell, 0).count + CheckLevel(cell, 1).count;
  }
  bool CanBePlaced(const VoxelInfo& cell) const {
    for (int level : {-1, 0, 1})
      for (const VoxelInfo& neighbor : neighborIndexes(cell, level))
        if (IsInFamily(neighbor) && GetConnectionInfo(neighbor) >= limit) return false;
    return true;
  }
};
REGISTER_COMPONENT(AutoConnectionSlidePipeVoxelEvents)

}  // namespace Dunmarl
