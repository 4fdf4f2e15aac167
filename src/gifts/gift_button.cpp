#include "engine/core/clock.h"
#include "gifts/daily_rewards_state.h"
#include "gifts/new_player.h"
#include "gifts/packs/offer_pack_state.h"

namespace States {

using namespace Common::Managers;

/// Is there while a gift waits: a pack, or today's box.
class GiftButton : public ActionButton {
 public:
  DESCRIBE(GiftButton, ActionButton)

  bool Wanted() const override {
    if (const double now = engine::Clock::SinceStart(); now >= nextLook_) {
      nextLook_ = now + 1;
      waits_ = !IsNewPlayer() && (PackWaits() || BoxWaits());
    }
    return waits_;
  }
  void OnEnabled() override { nextLook_ = 0; }
  void OnClick() override {
    auto& screens = Manager::Get<StateMachineManager>();
    PackWaits() ? screens.PushState<OfferPackState>() : screens.PushState<DailyRewardsState>();
  }

 private:
  static bool PackWaits() {
    return Manager::Contains<OfferPackManager>() &&
           Manager::Get<OfferPackManager>().GetCurrentOffer();
  }
  static bool BoxWaits() {
    return Manager::Contains<DailyRewardsManager>() &&
           Manager::Get<DailyRewardsManager>().hasRewardToday();
  }

  mutable double nextLook_ = 0;
  mutable bool waits_ = false;
};
REGISTER_COMPONENT(GiftButton)

}  // namespace States
