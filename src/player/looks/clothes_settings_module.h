/*
 * Groups the switches and numbers that decide whether clothes are offered, how many are free and
 * how the rest are unlocked.
 */
#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Settings for unlocking clothes.
class ClothesSettingsModule : public ModelModule {
 public:
  bool GetClothesEnabled() const { return clothesEnabled_() != 0; }
  bool GetClothesPopupEnabled() const { return clothesPopupEnabled_() != 0; }
  const Setting<int> GetClothesPerAds{this, "clothes.adsUnlock", 2};
  // Without ads there are no videos to watch, so 9999 makes a whole catalogue count as free: skin
  // 5 then needs floor(-9994 / 2) + 1 = -4996 videos.
  int GetFreeClothes() const { return contextIAP().isAdsFree ? 9999 : freeClothes_(); }
  /// How clothes are unlocked: 0 with coins, 1 with videos.
  const Setting<int> GetUnlockType{this, "clothes.unlocking.type", 1};

 private:
  const Setting<int> clothesEnabled_{this, "clothes.enabled", 1};
  const Setting<int> clothesPopupEnabled_{this, "clothes.popup.enabled", 1};
  const Setting<int> freeClothes_{this, "clothes.freeItemsOnStart", 2};
};

}  // namespace Common::Managers
