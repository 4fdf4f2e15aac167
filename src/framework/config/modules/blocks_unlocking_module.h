#pragma once

#include "common/core/category.h"
#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings for unlocking more kinds of blocks.
class BlocksUnlockingModule : public ModelModule {
 public:
  using Category = Dunmarl::Category;

  BlocksUnlockingModule() {
    for (const auto& [name, category] : NamedValues(Category())) {
      bool basic = category == Category::basic;
      Declare(keyNoOfFreeBlocks(category), basic ? 16 : 4);
      Declare(keyNoOfBlocksToUnlockPerAd(category), basic ? 5 : 1);
    }
  }

  int GetNoOfFreeBlocks(Category category) const {
    return IsUnlimited(category) ? 9999 : settings().GetInt(keyNoOfFreeBlocks(category));
  }
  int GetNoOfBlocksToUnlockPerAd(Category category) const {
    return IsUnlimited(category) ? 9999 : settings().GetInt(keyNoOfBlocksToUnlockPerAd(category));
  }
  /// True if watched videos are counted separately for each category of blocks.
  bool CategoryBasedAds() const { return categoryBasedAds_() == 1; }
  /// How blocks are unlocked: 0 with coins, 1 with videos.
  const Setting<int> GetUnlockType{this, "blocks.unlocking.type", 1};
  bool IsUnlockedByCurrency() const { return GetUnlockType() == 0; }
  int GetBlockCost(int blockUniqueId) const {
    return contextIAP().isAdsFree ? 0 : settings().GetInt(keySCCostOfBlock(blockUniqueId), 10);
  }
  /// The discount, 0..1, for unlocking a whole category of blocks at once; 1 (free) without ads.
  float GetCategoryUnlockPercent(Category category) const {
    return contextIAP().isAdsFree ? 1 : settings().GetFloat(keySCCategorySale(category), 0.1f);
  }

 private:
  static std::string keyNoOfFreeBlocks(Category category) {
    return "number.free." + KeyPart(category) + ".blocks";
  }
  static std::string keyNoOfBlocksToUnlockPerAd(Category category) {
    return "number." + KeyPart(category) + ".unlock.per.ad";
  }
  static std::string keySCCostOfBlock(int blockUniqueId) {
    return "currency.block." + std::to_string(blockUniqueId) + ".unlock";
  }
  static std::string keySCCategorySale(Category category) {
    return "currency.block.category." + KeyPart(category);
  }
  bool IsUnlimited(Category category) const {
    return category == Category::craftable || contextIAP().isAdsFree;
  }

  const Setting<int> categoryBasedAds_{this, "blocks.unlocking.per.category", 0};
};

}  // namespace Common::Managers
