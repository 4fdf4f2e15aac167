#pragma once

#include <map>
#include <vector>

#include "voxel/terrain/terrain_generator.h"
#include "voxel/types/voxel.h"

/// The blocks that the player can choose from, and which of them are open. In each category they
/// stand in a fixed order, of which the first ones are open: the more, the more videos the player
/// watched. (When blocks are bought for coins instead, PlayerItems::IsBlockUnlocked decides.)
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
  /// Videos that the block at this place still needs; 0 if it is open.
  int AdsToUnlock(Category category, int place) const;
  /// What one more video opens.
  Blocks VoxelsToNextUnlock() const;
  /// A video was watched for this category. Usually that opens blocks in all of them.
  static void UnLockNextPackage(Category category);

  /// In coins, for all blocks of the category that are still locked; cheaper than one by one.
  int CalculateCostOfCategoryUnlock(Category category) const;

 private:
  std::map<Category, Blocks> blocks_ = Dunmarl::TerrainGenerator::GetVoxelsByPriorityAndCategory();
};
