#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/core/port.h"

/// The coins that the player earns and spends. Without it everything is free.
struct SoftCurrency : Common::Port<SoftCurrency> {
  using Action = std::function<void()>;
  virtual ~SoftCurrency() = default;

  virtual int GetSoftCurrency() { return 0; }
  /// The player earned some, or lost some.
  virtual void OnSoftCurrencyChange(int /*change*/) {}
  /// Prices; 0 or less is free.
  virtual int BlockCost(std::uint16_t /*block*/) { return 0; }
  /// Of one piece of clothes, such as "12.Body", or "25" for an accessory.
  virtual int ClothesCost(const std::string& /*item*/) { return 0; }
  /// Takes the price and calls `onSuccess`. Who has too little keeps it, and `onError` is called;
  /// without one the player is shown where coins come from, and `onCancel` is called when he
  /// returns from there, to bring him back to what he wanted.
  virtual void TryToBuySomething(int /*price*/, const Action& onSuccess,
                                 const Action& /*onError*/ = {}, const Action& /*onCancel*/ = {}) {
    onSuccess();
  }
};
