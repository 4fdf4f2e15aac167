#include <optional>

#include "economy/soft_currency.h"
#include "engine/core/clock.h"
#include "screens/play/hud_element.h"

namespace {
/// Lets the player's coins be seen for a moment whenever they change.
class CoinsReadOut : public States::HudElement {
 public:
  float seconds = 4;
  DESCRIBE(CoinsReadOut, HudElement, seconds)

  bool Wanted() const override {
    const int coins = SoftCurrency::get().GetSoftCurrency();
    if (shown_ && *shown_ != coins) until_ = engine::Clock::SinceStart() + seconds;
    shown_ = coins;
    return engine::Clock::SinceStart() < until_;
  }

 private:
  mutable std::optional<int> shown_;
  mutable double until_ = 0;
};
REGISTER_COMPONENT(CoinsReadOut)
}  // namespace
