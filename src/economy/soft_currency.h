#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/core/port.h"

/// The coins that the player earns and spends. Without it everything is free.
struct SoftCurrency : Common::Port<SoftCurrency> {
  virtual ~SoftCurrency() = default;

  virtual int GetSoftCurrency() { return 0; }
  /// The player earned some, or lost some.
  virtual void OnSoftCurrencyChange(int /*change*/) {}
  /// Prices; 0 or less is free.
  virtual int BlockCost(std::uint16_t /*block*/) { return 0; }
  /// Of one piece of clothes, such as "12.Body".
  virtual int ClothesCost(const std::string& /*item*/) { return 0; }
  /// Takes the price and calls `bought`, or shows the player where coins come from.
  virtual void TryToBuySomething(int /*price*/, const std::function<void()>& bought) { bought(); }
};
