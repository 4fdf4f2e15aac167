#include "voxel/behaviours/auto_connection_rails_voxel_events.h"

namespace Dunmarl {

/// Pipes to slide down through. They go on like rails, but don't branch.
class AutoConnectionSlidePipeVoxelEvents : public AutoConnectionRailsVoxelEvents {
 public:
  /// A pipe that would have so many neighbours gets no new one.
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
      for (const VoxelInfo& near : neighborIndexes(cell, level))
        if (IsOfFamily(near) && GetConnectionInfo(near) >= limit) return false;
    return true;
  }
};
REGISTER_COMPONENT(AutoConnectionSlidePipeVoxelEvents)

}  // namespace Dunmarl
