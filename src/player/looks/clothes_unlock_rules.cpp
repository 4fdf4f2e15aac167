#include "player/looks/clothes_unlock_rules.h"

#include <algorithm>
#include <cmath>

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "player/looks/clothes_settings_module.h"

int ClothesUnlockRules::AdsNeededForItem(int skinId) {
  using namespace Common::Managers;
  const auto& rules = ModelManager::Of<ClothesSettingsModule>();
  float perAd = static_cast<float>(std::max(rules.GetClothesPerAds(), 1));
  int watched = engine::Store::GetInt("numberOfWatchedRewardedAdsClothes");
  return static_cast<int>(std::floor((skinId - rules.GetFreeClothes()) / perAd)) + 1 - watched;
}
