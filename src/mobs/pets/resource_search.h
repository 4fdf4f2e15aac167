#pragma once

#include "engine/core/object.h"
#include "voxel/core/voxel_info.h"

/// A pet's search for dig spots: every few seconds it marks a block ahead of the player with a
/// sign.
class ResourceSearch {
 public:
  static constexpr float searchingTimerMin = 8, searchingTimerMax = 12;  // seconds between searches

  /// Every few seconds, replaces the dig spot by a new one ahead of the player. Returns true when
  /// it has marked one. Call it in every frame while the pet follows.
  bool TryToSearch(const engine::Object& pet);
  /// Removes the spot and its sign.
  void Forget();

  /// The marked block; empty while there is none.
  const Dunmarl::VoxelInfo& cell() const { return cell_; }
  /// The middle of the marked block's top face.
  engine::vec3 place() const { return place_; }

  bool shouldGoToResource = false;  // true from finding a spot until the pet has reached it

 private:
  Dunmarl::VoxelInfo cell_;
  engine::vec3 place_{0};
  engine::Ref<engine::Object> spawnedSign_;
  double nextSearchTime_ = 0;
};
