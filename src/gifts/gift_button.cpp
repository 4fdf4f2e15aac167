#include "common/core/calendar.h"
#include "engine/core/clock.h"
#include "gifts/daily_rewards_state.h"
#include "gifts/new_player.h"
#include "gifts/packs/starter_pack_state.h"

namespace States {

using namespace Common::Managers;

/// The button that is shown while a gift waits: today's box first, then a pack.
class GiftButton : public ActionButton {
 public:
  engine::Ref<engine::Text> timer;  // shows how long the pack can still be had
  DESCRIBE(GiftButton, ActionButton, timer)
  REQUIRED(timer)

  void Watch() override {
    const double now = engine::Clock::SinceStart();
    if (hidden || now < nextLook_) return;
    nextLook_ = now + 1;
    boxWaits_ = !IsNewPlayer() && BoxWaits();
    packWaits_ =
        !IsNewPlayer() && Manager::Contains<OfferPackManager>() && Packs().ShouldShowPackButton();
    timer->text = packWaits_ && !boxWaits_ ? HoursMinutesAndSeconds(Packs().GetSecondsToEnd()) : "";
  }
  bool Wanted() const override { return boxWaits_ || packWaits_; }
  void OnEnabled() override { nextLook_ = 0; }
  void OnClick() override {
    auto& screens = Manager::Get<StateMachineManager>();
    if (BoxWaits())
      screens.PushState<DailyRewardsState>();
    else if (Packs().GetStarterPack())
      screens.PushState<StarterPackState>();
    else
      screens.PushState<OfferPackState>();
  }

 private:
  static OfferPackManager& Packs() { return Manager::Get<OfferPackManager>(); }
  static bool BoxWaits() {
    return Manager::Contains<DailyRewardsManager>() &&
           Manager::Get<DailyRewardsManager>().hasRewardToday();
  }

  double nextLook_ = 0;
  bool boxWaits_ = false, packWaits_ = false;
};
REGISTER_COMPONENT(GiftButton)

}  // namespace States
