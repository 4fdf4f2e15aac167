/*
 * Copies the coin count from SoftCurrency into a text on each frame, so a change shows without any
 * event having to announce it.
 */
#include "economy/soft_currency.h"
#include "engine/canvas/text.h"

namespace {
/// Shows how many coins the player has.
class CurrencyTracker : public engine::Component {
 public:
  engine::Ref<engine::Text> currencyText;
  DESCRIBE(CurrencyTracker, engine::Component, currencyText)
  REQUIRED(currencyText)

  void OnFrame() override {
    currencyText->text = std::to_string(SoftCurrency::get().GetSoftCurrency());
  }
};
REGISTER_COMPONENT(CurrencyTracker)
}  // namespace
