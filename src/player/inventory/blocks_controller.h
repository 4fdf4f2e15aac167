#pragma once

#include <map>
#include <vector>

#include "voxel/terrain/terrain_generator.h"
#include "voxel/types/voxel.h"

/// The blocks that the player can pick, and which of them are unlocked. Each category has a fixed
/// order, and every rewarded video unlocks the next few. (Where blocks cost coins instead,
/// PlayerItems::IsBlockUnlocked decides.)
///
///   BlocksController blocks;  // of the world that is played; made quickly, and not kept for long
///   for (Voxel* block : blocks.GetVoxelsForCategory(Category::basic)) ...
class BlocksController {
 public:
  using Category = Dunmarl::Category;
  using Blocks = std::vector<Dunmarl::Voxel*>;

  const Blocks& GetVoxelsForCategory(Category category) const { return blocks_.at(category); }

  int NoOfUnlockedBlocks(Category category) const;
  bool IsCategoryFullyUnlocked(Category category) const;
  /// How many more videos unlock the block at this index of its category; 0 if it is unlocked.
  int AdsToUnlock(Category category, int index) const;
  /// The blocks of all categories that are one video away from being unlocked.
  Blocks VoxelsToNextUnlock() const;
  /// Counts a watched video, which unlocks the next few blocks: of `category` if the settings count
  /// per category, and otherwise of all categories.
  static void UnLockNextPackage(Category category);

  /// The price in coins of all locked blocks of a category, with a discount.
  int CalculateCostOfCategoryUnlock(Category category) const;

 private:
  std::map<Category, Blocks> blocks_ = Dunmarl::TerrainGenerator::GetVoxelsByPriorityAndCategory();
};
