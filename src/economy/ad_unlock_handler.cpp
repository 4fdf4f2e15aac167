/*
 * Keeps track of whether the game is free of ads, in two places: the flag in ModelManager's
 * context, which is read at run time, and the store, which outlives the run. Init restores the
 * flag through UpdateAdsUnlock, and SetNoAds changes both together. A second stored key, written
 * by AdsFreeCraftManager, overrules the first and isn't cleared here.
 */
#include "economy/ad_unlock_handler.h"

#include "economy/watch_ads_remove_ads_state.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "ports/advertising.h"

REGISTER_COMPONENT(AdUnlockHandler)

using Gameplay::ModelManager;

namespace {
constexpr auto AdsRemovedKey = "ads.removed", AlwaysAdsFreeKey = "debugAdsFree";

/// Makes the button on its object open the screen that removes ads. Hides the button while the game
/// has no ads.
class NoAdsButton : public engine::Component {
 public:
  DESCRIBE(NoAdsButton, engine::Component)

  void OnCreated() override {
    Owner().Get<engine::Button>()->clicked.Add(
        *this, [] { Common::Managers::Manager::Get<AdUnlockHandler>().TryToUnlockAds(); });
    OnGui();
  }
  void OnGui() override {
    const auto& handler = Common::Managers::Manager::Get<AdUnlockHandler>();
    Owner().SetActive(Advertising::get().IsThere() && !handler.IsAdsFree() &&
                      handler.paymentMethod == AdUnlockHandler::EPaymentsMethod::unlockForAds);
  }
};
REGISTER_COMPONENT(NoAdsButton)

/// Makes the game ads-free for good as soon as it is created. The scenes of editions without ads
/// contain it.
class AdsFreeCraftManager : public Common::Managers::Manager {
 public:
  DESCRIBE(AdsFreeCraftManager, Manager)

  void Init() override {
    // The stored key makes the result independent of the order of the Init calls: an
    // UpdateAdsUnlock that runs later would otherwise reset the flag from `ads.removed`.
    engine::Store::Set(AlwaysAdsFreeKey, 1);
    Get<ModelManager>().modulesContext.isAdsFree = true;
  }
};
REGISTER_COMPONENT(AdsFreeCraftManager)
}  // namespace

std::vector<const engine::Type*> AdUnlockHandler::GetDependencies() {
  return {&engine::Type::Of<ModelManager>()};
}

bool AdUnlockHandler::UpdateAdsUnlock() {
  // A reference, so the assignments below change the shared flag itself.
  bool& adsFree = Get<ModelManager>().modulesContext.isAdsFree;
  if (engine::Store::GetInt(AlwaysAdsFreeKey) == 1) return adsFree = true;
  // With the other payment methods the flag keeps the value it has, and `ads.removed` isn't read.
  if (paymentMethod == EPaymentsMethod::unlockForAds)
    adsFree = engine::Store::GetInt(AdsRemovedKey) == 1;
  return adsFree && paymentMethod != EPaymentsMethod::advancedIaps;
}

bool AdUnlockHandler::IsAdsFree() const { return Get<ModelManager>().modulesContext.isAdsFree; }

void AdUnlockHandler::SetNoAds(bool free) {
  Get<ModelManager>().modulesContext.isAdsFree = free;
  engine::Store::Set(AdsRemovedKey, free ? 1 : 0);
  // Bringing the ads back leaves the banner as it is; it isn't switched on here.
  if (free) Advertising::get().SetBanner(false);
}

void AdUnlockHandler::TryToUnlockAds() {
  if (paymentMethod == EPaymentsMethod::unlockForAds)
    Get<Common::Managers::StateMachineManager>().PushState<States::WatchAdsRemoveAdsState>();
}

void AdUnlockHandler::CountWatchedVideos(int videos) {
  constexpr auto Key = "numberOfWatchedRewardedAds";
  engine::Store::Set(Key, engine::Store::GetInt(Key) + videos);
}
