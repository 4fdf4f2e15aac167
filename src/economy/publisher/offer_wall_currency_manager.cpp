/*
 * Converts a rise in the offer wall's point balance into watched videos for AdUnlockHandler. The
 * stored balance is the starting point for the next call.
 */
#include "economy/publisher/offer_wall_currency_manager.h"

#include "economy/ad_unlock_handler.h"
#include "engine/core/log.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/blocks_unlocking_module.h"

REGISTER_COMPONENT(OfferWallCurrencyManager)

void OfferWallCurrencyManager::CurrencyBalanceResponse(const std::string& /*currencyName*/,
                                                       int balance) {
  engine::Log::Info("got new currency balance! ", balance);
  const int gain = balance - engine::Store::GetInt(lastBalanceId);
  // Stored even when the balance fell, so that later earnings count from the lower value.
  engine::Store::Set(lastBalanceId, balance);
  const auto& rules = Gameplay::ModelManager::Of<Common::Managers::BlocksUnlockingModule>();
  int blocksPerVideo = 0;
  // Crafted blocks are never unlocked by videos; the rules answer "unlimited" for them.
  for (const auto& [name, category] : NamedValues(Dunmarl::Category()))
    if (category != Dunmarl::Category::craftable)
      blocksPerVideo += rules.GetNoOfBlocksToUnlockPerAd(category);
  // With 20 blocks per video, a rise from 40 to 110 is a gain of 70 and counts as 3 videos.
  if (gain > 0 && blocksPerVideo > 0) AdUnlockHandler::CountWatchedVideos(gain / blocksPerVideo);
}
