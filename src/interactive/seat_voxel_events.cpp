#include "interactive/interactive_object.h"
#include "interactive/seat.h"
#include "voxel/behaviours/voxel_events.h"

/// Chairs and benches.
class SeatVoxelEvents : public Dunmarl::DefaultVoxelEvents, public UsableBlock {
 public:
  engine::vec3 seat{0};  // where the hips go, seen from the cell's centre
  DESCRIBE(SeatVoxelEvents, DefaultVoxelEvents, seat)

  void OnUse(const Dunmarl::VoxelInfo& cell) override {
    const auto turn = engine::FromEuler({0, cell.GetVoxelFinalRotationInDegrees(), 0});
    if (Seat* taken = Seat::Take(cell.Position() + turn * seat, turn)) taken->StandOn(cell);
  }
};
REGISTER_COMPONENT(SeatVoxelEvents)
