#pragma once

#include "player/movement/carried.h"
#include "voxel/core/voxel_info.h"

/// Holds the seated player until he moves, jumps or presses the use button. A seat is an object of
/// its own, because objects on blocks are destroyed at every mesh rebuild.
class Seat : public engine::Component {
 public:
  DESCRIBE(Seat, engine::Component)

  /// Seats the player with his hips at `position`. A rider dismounts first. Returns null without a
  /// player and during a cut-scene.
  static Seat* Take(engine::vec3 position, engine::quat rotation);
  /// Returns the seat that the player sits on, or null.
  static Seat* Taken();
  void GetUp();

  /// Attaches the player to a moving object, such as a swing. He gets up when it is destroyed.
  void Follow(engine::Object& carrier);
  /// Ties the seat to a block: the player gets up when the cell's block changes.
  void StandOn(const Dunmarl::VoxelInfo& cell);

  void OnFrame() override;

 private:
  bool IsGone() const;

  Carried::Hold sitter_;
  Dunmarl::VoxelInfo cell_;
  std::uint16_t block_ = 0;
  bool keysReleased_ = false;  // the movement keys were released since the player sat down
};
