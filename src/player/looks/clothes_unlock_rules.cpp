/*
 * Works out what a skin still costs. An item that was unlocked singly costs nothing; otherwise the
 * unlock type leads to the video rule or to the coin price. One stored count of watched videos
 * serves all skins, so each video brings the whole catalogue closer.
 */
#include "player/looks/clothes_unlock_rules.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "player/inventory/player_data.h"
#include "player/looks/clothes_settings_module.h"
#include "ports/soft_currency.h"

namespace {
constexpr auto WatchedKey = "numberOfWatchedRewardedAdsClothes";
}

int ClothesUnlockRules::Needed(BodyPart part, int skinId) {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::ClothesSettingsModule>();
  const std::string key = engine::Join(skinId, ".", engine::NameOf(part));
  if (PlayerData::get().playerItems.IsItemUnlocked(key)) return 0;
  return rules.GetUnlockType() == 1 ? AdsNeededForItem(skinId)
                                    : SoftCurrency::get().ClothesCost(key);
}

int ClothesUnlockRules::AdsNeededForItem(int skinId) {
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::ClothesSettingsModule>();
  const int perAd = rules.GetClothesPerAds();
  // Nothing is needed if a purchased pack unlocked all clothes, or if videos don't unlock any.
  if (perAd <= 0 || engine::Store::GetInt("overrideclothesadsnumber") == 1) return 0;
  // With 2 free skins and 2 per video, skins 0 and 1 give 0, skins 2 and 3 give 1 and skin 4 gives
  // 2, before watched videos are subtracted. The floor matters below zero: for skin 1, -0.5 must
  // become -1, where a plain cast would give 0.
  const float beyond = static_cast<float>(skinId - rules.GetFreeClothes());
  return static_cast<int>(std::floor(beyond / static_cast<float>(perAd))) + 1 -
         engine::Store::GetInt(WatchedKey);
}

void ClothesUnlockRules::OnVideoWatched() {
  engine::Store::Set(WatchedKey, engine::Store::GetInt(WatchedKey) + 1);
}
