#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/core/port.h"

/// The coins that the player earns and spends. In an edition without coins, everything is free.
struct SoftCurrency : Common::Port<SoftCurrency> {
  using Action = std::function<void()>;
  virtual ~SoftCurrency() = default;

  virtual int GetSoftCurrency() { return 0; }
  /// Adds coins to the balance, or removes them if `change` is negative.
  virtual void OnSoftCurrencyChange(int /*change*/) {}
  /// Returns the price of unlocking a block; 0 or less means free.
  virtual int BlockCost(std::uint16_t /*block*/) { return 0; }
  /// Returns the price of one piece of clothing, such as "12.Body", or "25" for an accessory.
  virtual int ClothesCost(const std::string& /*item*/) { return 0; }
  /// Takes the price and calls `onSuccess`. If the player has too few coins, it calls `onError`.
  /// Without an `onError` it opens the coin shop instead, and calls `onCancel` when the shop
  /// closes.
  virtual void TryToBuySomething(int /*price*/, const Action& onSuccess,
                                 const Action& /*onError*/ = {}, const Action& /*onCancel*/ = {}) {
    onSuccess();
  }
};
