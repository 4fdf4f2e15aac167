#pragma once

#include "framework/managers/manager.h"
#include "ports/soft_currency.h"

/// The base of the managers that keep the player's coins. An edition has coins if its scene holds
/// one of them. Other features use the SoftCurrency port instead of this class.
class AbstractSoftCurrencyManager : public Common::Managers::Manager, public SoftCurrency {
 public:
  DESCRIBE(AbstractSoftCurrencyManager, Manager)

  /// Takes the price and calls `onSuccess`, in one store transaction. With too few coins it calls
  /// `onError`, or without one opens the coin shop and calls `onCancel` when that closes.
  void TryToBuySomething(int price, const Action& onSuccess, const Action& onError = {},
                         const Action& onCancel = {}) override;

  void Init() override {}
};
