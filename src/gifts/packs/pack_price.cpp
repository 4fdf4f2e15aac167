/*
 * Reads a pack's price from text and collects it by passing the caller's `give` on to the coin
 * account, the tickets manager or a video popup, so that `give` may run after Pay has returned.
 */
#include "gifts/packs/pack_price.h"

#include "common/core/conversions.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/core/log.h"
#include "player/inventory/tickets_manager.h"
#include "ports/soft_currency.h"

using Common::Managers::Manager;

namespace {
/// Shows a rewarded video. A popup requests it, so that the player sees that the video is loading.
void RequestVideo(const std::function<void()>& give) {
  auto reward = std::make_shared<States::WatchXAdsPopUpStateStartParameter>();
  reward->immediatelyAd = true;
  reward->rewardedTag = "Pack";
  // Captures `give` by value, because the popup may call back when the caller's reference is gone.
  reward->onSuccess = [give](bool granted) {
    if (granted) give();
  };
  Manager::Get<Common::Managers::StateMachineManager>().PushState<States::WatchXAdsPopUpState>(
      reward);
}
}  // namespace

PackPrice::PackPrice(std::string_view text) {
  if (text.empty()) return;
  const auto colon = text.find(':');
  const int number = colon == text.npos ? 0 : ToInt(text.substr(colon + 1), 0);
  // A count of at least 1 is required of every kind, so "Coins:0" and "Coins" reach the error
  // below and stay free, with a count of 0.
  for (const auto& [name, value] : NamedValues(Kind()))
    if (number > 0 && EqualIgnoringCase(name, Trimmed(text.substr(0, colon)))) {
      kind = value;
      count = number;
      return;
    }
  engine::Log::Error("\"", text, "\" is no price of a pack");
}

void PackPrice::Pay(const std::function<void()>& give) const {
  switch (kind) {
    case Kind::Coins:
      return SoftCurrency::get().TryToBuySomething(count, give);
    case Kind::Video:
      return RequestVideo(give);
    case Kind::Tickets:
      if (!Manager::Contains<TicketsManager>()) return give();
      if (auto& tickets = Manager::Get<TicketsManager>(); !tickets.Spend(count, give))
        tickets.OnAddTickets();
      return;
    case Kind::Free:
      return give();
  }
}
