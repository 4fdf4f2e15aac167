#include "economy/ad_unlock_handler.h"

#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "ports/advertising.h"
#include "screens/popups/generic_popup_state.h"

REGISTER_COMPONENT(AdUnlockHandler)

using Gameplay::ModelManager;

namespace {
constexpr auto AdsRemovedKey = "ads.removed", AdsLeftKey = "ads.adsleft";

/// On a button that is there as long as there are advertisements to be rid of.
class NoAdsButton : public engine::Component {
 public:
  DESCRIBE(NoAdsButton, engine::Component)

  void OnCreated() override {
    Owner().Get<engine::Button>()->clicked.Add(
        *this, [] { Common::Managers::Manager::Get<AdUnlockHandler>().TryToUnlockAds(); });
    OnGui();
  }
  void OnGui() override {
    Owner().SetActive(Advertising::get().IsThere() &&
                      !Common::Managers::Manager::Get<AdUnlockHandler>().IsAdsFree());
  }
};
REGISTER_COMPONENT(NoAdsButton)
}  // namespace

std::vector<const engine::Type*> AdUnlockHandler::GetDependencies() {
  return {&engine::Type::Of<ModelManager>()};
}

void AdUnlockHandler::Init() {
  Get<ModelManager>().modulesContext.isAdsFree = engine::Store::GetInt(AdsRemovedKey) == 1;
}

bool AdUnlockHandler::IsAdsFree() const { return Get<ModelManager>().modulesContext.isAdsFree; }

void AdUnlockHandler::SetNoAds(bool free) {
  Get<ModelManager>().modulesContext.isAdsFree = free;
  engine::Store::Set(AdsRemovedKey, free ? 1 : 0);
}

void AdUnlockHandler::TryToUnlockAds() {
  using Common::Managers::StatsManager;
  const int left = engine::Store::GetInt(AdsLeftKey, 1);
  auto offer = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  offer->reason = StatsManager::AdReason::PELLMOR_REMOVEADS;
  offer->rewardedTag = "Title";
  offer->translationKey = "ads.remove.left";
  offer->description = "{0} more {video|videos}, and no ads will come again";
  offer->numberOfAdsNeeded = left;
  offer->configWatchButton =
      States::GenericPopupStateStartParameter::Text("ads.remove.watch", "Watch");
  offer->onSuccess = [this, left](bool granted) {
    if (!granted) return;
    engine::Store::Set(AdsLeftKey, left - 1);
    if (left > 1)
      TryToUnlockAds();
    else
      SetNoAds(true);
  };
  Get<Common::Managers::StateMachineManager>().PushState<States::WatchXAdsPopUpState>(offer);
}
