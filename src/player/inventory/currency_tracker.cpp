// Components that show how many coins or tickets the player has.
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

/// Shows the number of coins or tickets. The number counts up or down to a new value.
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

/// A HUD element that appears for a moment when the number of coins or tickets changes. It shows
/// the change, too.
class CoinsDrawer : public States::HudElement {
 public:
  Currency currency = Currency::Coins;
  engine::Ref<engine::Text> addedGold;
  float timeShowing = 1.5f;  // real seconds for which the element stays visible
  DESCRIBE(CoinsDrawer, HudElement, currency, addedGold, timeShowing)
  REQUIRED(addedGold)

  void Watch() override {
    const int owned = Owned(currency);
    if (const int change = owned - known_.value_or(owned)) OnCurrencyChange(change);
    known_ = owned;
  }
  bool Wanted() const override { return engine::Clock::SinceStart() < hidesAt_; }

 private:
  /// Adds the change to the one that is already shown.
  void OnCurrencyChange(int change) {
    currencyChange_ = Wanted() ? currencyChange_ + change : change;
    hidesAt_ = engine::Clock::SinceStart() + timeShowing;
    addedGold->text = engine::Join(currencyChange_ > 0 ? "+" : "", currencyChange_);
  }

  std::optional<int> known_;
  int currencyChange_ = 0;
  double hidesAt_ = 0;  // the real time at which the element disappears
};
REGISTER_COMPONENT(CoinsDrawer)
}  // namespace
