#pragma once

#include "engine/core/object.h"
#include "voxel/core/voxel_info.h"

/// A pet's search for dig spots: it marks a block ahead of the player with a sign. Some seconds
/// after the player has dug there or left the spot behind, it marks another one.
class ResourceSearch {
 public:
  static constexpr float searchingTimerMin = 8, searchingTimerMax = 12;  // seconds between searches

  /// Picks a new spot ahead of the player for the pet to dig at, when it is time for one. Returns
  /// true when a new spot was marked. Call it every frame while the pet follows the player.
  bool TryToSearch(const engine::Object& pet);
  /// Clears the pet's dig spot and removes the sign that marks it.
  void Forget();

  /// The block where the pet is to dig; empty while there is none.
  const Dunmarl::VoxelInfo& cell() const { return cell_; }
  /// The centre of the top face of the block where the pet is to dig.
  engine::vec3 position() const { return position_; }

  bool shouldGoToResource = false;  // true from finding a dig spot until the pet has reached it

 private:
  Dunmarl::VoxelInfo cell_;
  engine::vec3 position_{0};
  engine::Ref<engine::Object> spawnedSign_;
  double nextSearchTime_ = 0;
};
