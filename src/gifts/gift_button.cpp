#include "engine/core/clock.h"
#include "gifts/daily_rewards_state.h"
#include "gifts/new_player.h"
#include "gifts/packs/starter_pack_state.h"

namespace States {

using namespace Common::Managers;

/// The play screen's button for gifts. It opens today's daily reward, or the pack on offer if the
/// reward was already claimed. A pack that costs something has a picture of its own.
class GiftButton : public ActionButton {
 public:
  engine::Ref<engine::Object> gift, sale;  // the two pictures
  DESCRIBE(GiftButton, ActionButton, gift, sale)
  REQUIRED(gift, sale)

  void Watch() override {
    const double now = engine::Clock::SinceStart();
    if (hidden || now < nextCheck_) return;
    nextCheck_ = now + 1;
    hasReward_ = !IsNewPlayer() && HasReward();
    hasPack_ =
        !IsNewPlayer() && Manager::Contains<OfferPackManager>() && Packs().ShouldShowPackButton();
    const bool costs = !hasReward_ && hasPack_ && CostsSomething();
    gift->SetActive(!costs);
    sale->SetActive(costs);
  }
  bool Wanted() const override { return hasReward_ || hasPack_; }
  void OnEnabled() override { nextCheck_ = 0; }
  void OnClick() override {
    auto& screens = Manager::Get<StateMachineManager>();
    if (HasReward())
      screens.PushState<DailyRewardsState>();
    else if (Packs().GetStarterPack())
      screens.PushState<StarterPackState>();
    else
      screens.PushState<OfferPackState>();
  }

 private:
  static OfferPackManager& Packs() { return Manager::Get<OfferPackManager>(); }
  static bool CostsSomething() {
    const auto starter = Packs().GetStarterPack();
    const auto offer = starter ? starter : Packs().GetCurrentOffer();
    return offer && offer->price.IsPaid();
  }
  static bool HasReward() {
    return Manager::Contains<DailyRewardsManager>() &&
           Manager::Get<DailyRewardsManager>().hasRewardToday();
  }

  double nextCheck_ = 0;
  bool hasReward_ = false, hasPack_ = false;
};
REGISTER_COMPONENT(GiftButton)

}  // namespace States
