#pragma once

#include "player/movement/carried.h"
#include "voxel/core/voxel_info.h"

/// Where the player sits until he moves, jumps, or gets up with the use button. Seats stand in the
/// world by themselves, since objects on blocks come and go under him.
class Seat : public engine::Component {
 public:
  DESCRIBE(Seat, engine::Component)

  /// Sits down with the hips at that place. A rider dismounts first. Returns null without a
  /// player and during a cut-scene.
  static Seat* Take(engine::vec3 place, engine::quat rotation);
  /// The one that the player sits on, or none.
  static Seat* Taken();
  void GetUp();

  /// Goes along with a thing that moves, and ends with it.
  void Follow(engine::Object& carrier);
  /// Ends when something else is in the cell.
  void StandOn(const Dunmarl::VoxelInfo& cell);

  void OnFrame() override;

 private:
  bool IsGone() const;

  Carried::Hold sitter_;
  Dunmarl::VoxelInfo cell_;
  std::uint16_t block_ = 0;
  bool handsRested_ = false;  // the keys that led here were let go
};
