#include "common/core/calendar.h"
#include "engine/core/clock.h"
#include "gifts/daily_rewards_state.h"
#include "gifts/new_player.h"
#include "gifts/packs/offer_pack_state.h"

namespace States {

using namespace Common::Managers;

/// Is there while a gift waits: today's box, then a pack.
class GiftButton : public ActionButton {
 public:
  engine::Ref<engine::Text> timer;  // how long the pack waits
  DESCRIBE(GiftButton, ActionButton, timer)
  REQUIRED(timer)

  bool Wanted() const override {
    if (const double now = engine::Clock::SinceStart(); now >= nextLook_) {
      nextLook_ = now + 1;
      boxWaits_ = !IsNewPlayer() && BoxWaits();
      packWaits_ = !IsNewPlayer() && PackWaits();
    }
    return boxWaits_ || packWaits_;
  }
  void OnEnabled() override { nextLook_ = 0; }
  void OnGui() override {
    timer->text = packWaits_ && !boxWaits_
                      ? HoursAndMinutes(Manager::Get<OfferPackManager>().GetSecondsToEnd())
                      : "";
  }
  void OnClick() override {
    auto& screens = Manager::Get<StateMachineManager>();
    BoxWaits() ? screens.PushState<DailyRewardsState>() : screens.PushState<OfferPackState>();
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
  mutable bool boxWaits_ = false, packWaits_ = false;
};
REGISTER_COMPONENT(GiftButton)

}  // namespace States
