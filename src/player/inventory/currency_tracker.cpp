// How coins and tickets are seen: the number itself, and the place in play where it appears.
#include <optional>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "framework/audio/mixers_manager.h"
#include "player/inventory/tickets_manager.h"
#include "ports/soft_currency.h"
#include "screens/play/hud_element.h"
#include "screens/widgets/animated_text_counter.h"

namespace {
using Common::GameUI::AnimatedTextCounter, Common::Managers::Manager;

enum class Currency { Coins, Tickets };
DESCRIBE_ENUM(Currency, Coins, Tickets)

int Owned(Currency currency) {
  if (currency == Currency::Coins) return SoftCurrency::get().GetSoftCurrency();
  return Manager::Contains<TicketsManager>() ? Manager::Get<TicketsManager>().ownedTickets() : 0;
}

/// Shows how many the player has, and counts when there are more.
class CurrencyTracker : public engine::Component {
 public:
  engine::Ref<engine::Text> currencyText;
  Currency currency = Currency::Coins;
  DESCRIBE(CurrencyTracker, engine::Component, currencyText, currency)
  REQUIRED(currencyText)

  void OnCreated() override {
    shown_ = Owned(currency);
    Counter().AnimateTo(shown_, true);
  }
  void OnFrame() override {
    const int before = std::exchange(shown_, Owned(currency));
    if (shown_ == before) return;
    Counter().AnimateTo(shown_);
    if (shown_ < before) Gameplay::Audio::MixersManager::Play("coin_bump");
  }

 private:
  AnimatedTextCounter& Counter() { return currencyText->Owner().GetOrAdd<AnimatedTextCounter>(); }

  int shown_ = 0;
};
REGISTER_COMPONENT(CurrencyTracker)

/// Lets them be seen in play for a moment whenever they change, with the change.
class CurrencyDrawer : public States::HudElement {
 public:
  Currency currency = Currency::Coins;
  engine::Ref<engine::Text> added;
  float timeShowing = 4;
  DESCRIBE(CurrencyDrawer, HudElement, currency, added, timeShowing)
  REQUIRED(added)

  bool Wanted() const override {
    const double now = engine::Clock::SinceStart();
    const int owned = Owned(currency);
    if (!known_) known_ = owned;
    if (now >= until_) change_ = 0;
    if (const int change = owned - std::exchange(*known_, owned)) {
      change_ += change;
      until_ = now + timeShowing;
      added->text = engine::Join(change_ > 0 ? "+" : "", change_);
    }
    return now < until_;
  }

 private:
  mutable std::optional<int> known_;
  mutable int change_ = 0;
  mutable double until_ = 0;
};
REGISTER_COMPONENT(CurrencyDrawer)
}  // namespace
