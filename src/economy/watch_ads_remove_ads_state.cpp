/*
 * Sells freedom from ads for a number of watched videos, using the inherited popup for one video
 * at a time. The count lives in the store, so progress survives closing the popup or the game. A
 * refused video leaves it unchanged.
 */
#include "economy/watch_ads_remove_ads_state.h"

#include "economy/ad_unlock_handler.h"
#include "engine/store/store.h"
#include "screens/popups/generic_popup_state.h"

namespace States {

REGISTER_COMPONENT(WatchAdsRemoveAdsState)

using Common::Managers::Manager;

namespace {
constexpr auto AdsLeftKey = "ads.adsleft";
int AdsLeftToWatch() { return engine::Store::GetInt(AdsLeftKey, 1); }
}  // namespace

void WatchAdsRemoveAdsState::StartState(const StartParameterPtr& /*parameter*/) {
  auto offer = std::make_shared<WatchXAdsPopUpStateStartParameter>();
  offer->reason = Common::Managers::StatsManager::AdReason::PELLMOR_REMOVEADS;
  offer->rewardedTag = "Title";
  offer->translationKey = "ads.remove.left";
  offer->description = "{0} more {video|videos}, and no ads will come again";
  offer->numberOfAdsNeeded = AdsLeftToWatch();
  offer->configWatchButton = GenericPopupStateStartParameter::Text("ads.remove.watch", "Watch");
  offer->onSuccess = [](bool granted) {
    if (granted) CountVideo();
  };
  WatchXAdsPopUpState::StartState(offer);
}

void WatchAdsRemoveAdsState::CountVideo() {
  AdUnlockHandler::CountWatchedVideos(1);
  // From a stored 3 this leaves 2 and the popup is pushed again; from 1 it leaves 0 and the ads
  // are switched off.
  engine::Store::Set(AdsLeftKey, AdsLeftToWatch() - 1);
  if (AdsLeftToWatch() > 0)
    Manager::Get<Common::Managers::StateMachineManager>().PushState<WatchAdsRemoveAdsState>();
  else
    Manager::Get<AdUnlockHandler>().SetNoAds(true);
}

}  // namespace States
