/*
 * Sells things for coins: a purchase either has enough balance and runs as one store transaction,
 * or ends in the caller's error handler or the coin shop.
 */
#include "economy/abstract_soft_currency_manager.h"

#include "economy/currency_shop_state.h"
#include "engine/store/store.h"

namespace {
void OpenShop(int price, const SoftCurrency::Action& onCancel) {
  auto shop = std::make_shared<States::CurrencyShopParameter>();
  shop->noMoneyResponse = true;
  shop->price = price;
  shop->onCancel = onCancel;
  Common::Managers::Manager::Get<Common::Managers::StateMachineManager>()
      .PushState<States::CurrencyShopState>(shop);
}

/// Replaces the picture of its object's Image in editions that have coins.
class SoftCurrencyImageSwitcher : public engine::Component {
 public:
  std::shared_ptr<engine::Sprite> sprite;
  DESCRIBE(SoftCurrencyImageSwitcher, engine::Component, sprite)

  void OnCreated() override {
    if (Common::Managers::Manager::Contains<AbstractSoftCurrencyManager>())
      Owner().GetOrAdd<engine::Image>().sprite = sprite;
  }
};
REGISTER_COMPONENT(SoftCurrencyImageSwitcher)
}  // namespace

void AbstractSoftCurrencyManager::TryToBuySomething(int price, const Action& onSuccess,
                                                    const Action& onError, const Action& onCancel) {
  // A balance equal to the price is enough: 30 coins buy something for 30 and leave 0. With
  // `onError` given, the shop stays closed and `onCancel` isn't used.
  if (GetSoftCurrency() < price) return onError ? onError() : OpenShop(price, onCancel);
  engine::Store::Transaction([&] {
    // A free item skips the balance change, so subclasses get no call with 0.
    if (price > 0) OnSoftCurrencyChange(-price);
    if (onSuccess) onSuccess();
  });
}
