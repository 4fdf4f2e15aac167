#pragma once

#include "framework/managers/manager.h"
#include "ports/soft_currency.h"

/// The player's purse, whichever kind the game has. The game has coins where a scene holds one, and
/// Manager::Contains<AbstractSoftCurrencyManager>() tells whether. Other features ask SoftCurrency.
class AbstractSoftCurrencyManager : public Common::Managers::Manager, public SoftCurrency {
 public:
  DESCRIBE(AbstractSoftCurrencyManager, Manager)

  /// What is bought is stored together with the new balance, or neither is.
  void TryToBuySomething(int price, const Action& onSuccess, const Action& onError = {},
                         const Action& onCancel = {}) override;

  void Init() override {}
};
