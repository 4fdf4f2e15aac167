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

/// Shows the coins or tickets in play for a moment whenever they change, with the change.
class CoinsDrawer : public States::HudElement {
 public:
  Currency currency = Currency::Coins;
  engine::Ref<engine::Text> addedGold;
  float timeShowing = 1.5f;  // real seconds
  DESCRIBE(CoinsDrawer, HudElement, currency, addedGold, timeShowing)
  REQUIRED(addedGold)

  void Watch() override {
    const int owned = Owned(currency);
    if (const int change = owned - known_.value_or(owned)) OnCurrencyChange(change);
    known_ = owned;
  }
  bool Wanted() const override { return engine::Clock::SinceStart() < hidesAt_; }

 private:
  /// Changes that come while the drawer is open add up.
  void OnCurrencyChange(int change) {
    currencyChange_ = Wanted() ? currencyChange_ + change : change;
    hidesAt_ = engine::Clock::SinceStart() + timeShowing;
    addedGold->text = engine::Join(currencyChange_ > 0 ? "+" : "", currencyChange_);
  }

  std::optional<int> known_;
  int currencyChange_ = 0;
  double hidesAt_ = 0;  // real time
};
REGISTER_COMPONENT(CoinsDrawer)
}  // namespace
