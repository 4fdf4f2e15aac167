/*
 * Works out which blocks are unlocked from a category's number of free blocks and a stored count
 * of watched videos. No list is kept for this: the first N blocks of the category's order are
 * unlocked, and a higher count moves that border. The price of a whole category ignores the border
 * and asks PlayerItems about each block.
 */
#include "player/inventory/blocks_controller.h"

#include <cmath>

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"
#include "player/inventory/player_data.h"
#include "ports/soft_currency.h"

using Common::Managers::BlocksUnlockingModule;
using engine::Store::GetInt;

namespace {
const Common::Managers::BlocksUnlockingModule& Module() {
  return Gameplay::ModelManager::Of<BlocksUnlockingModule>();
}

/// Returns the store key that counts the watched videos which unlock blocks of this category.
std::string VideoCountKey(Dunmarl::Category category) {
  return Module().CategoryBasedAds()
             ? "numberOfWatchedRewardedAds" + Common::Managers::KeyPart(category)
             : "numberOfWatchedRewardedAdsBlocks";
}
}  // namespace

int BlocksController::NoOfUnlockedBlocks(Category category) const {
  // The override replaces the stored count without changing it. With 10 free blocks, 5 per video
  // and 2 videos watched, 20 blocks are unlocked; the result may exceed the category's size.
  const bool all = GetInt("overrideblocksadsnumber") == 1;
  const int watched = all ? 9999 : GetInt(VideoCountKey(category));
  return Module().GetNoOfFreeBlocks(category) +
         watched * Module().GetNoOfBlocksToUnlockPerAd(category);
}

bool BlocksController::IsCategoryFullyUnlocked(Category category) const {
  return NoOfUnlockedBlocks(category) >= std::ssize(GetVoxelsForCategory(category));
}

int BlocksController::AdsToUnlock(Category category, int index) const {
  // With 20 unlocked and 5 per video, index 19 gives -1 and needs no video, index 20 gives 0 and
  // needs 1, and index 25 gives 5 and needs 2.
  const int beyond = index - NoOfUnlockedBlocks(category);
  if (beyond < 0) return 0;
  const int perVideo = Module().GetNoOfBlocksToUnlockPerAd(category);
  // A package size of 0 must not be divided by; a locked block then counts as one video away.
  return perVideo ? beyond / perVideo + 1 : 1;
}

BlocksController::Blocks BlocksController::VoxelsToNextUnlock() const {
  Blocks next;
  for (const auto& [category, blocks] : blocks_) {
    if (category == Category::none) continue;
    for (int i = 0; i < std::ssize(blocks); ++i)
      if (AdsToUnlock(category, i) == 1) next.push_back(blocks[i]);
  }
  return next;
}

void BlocksController::UnLockNextPackage(Category category) {
  const auto key = VideoCountKey(category);
  engine::Store::Set(key, GetInt(key) + 1);
}

int BlocksController::CalculateCostOfCategoryUnlock(Category category) const {
  float sum = 0;
  for (const auto* block : GetVoxelsForCategory(category))
    if (!PlayerData::get().playerItems.IsBlockUnlocked(block->index))
      sum += static_cast<float>(SoftCurrency::get().BlockCost(block->index));
  const float discount = Module().GetCategoryUnlockPercent(category);
  // The discount is a fraction: 0.25 turns 300 coins into 225. Halves go to the even number in the
  // default rounding mode, so 4.5 becomes 4.
  return static_cast<int>(std::nearbyint((1 - discount) * sum));
}
