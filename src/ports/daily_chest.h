#pragma once

#include "common/core/port.h"

/// The free chest of coins that fills up again.
struct DailyChest : Common::Port<DailyChest> {
  virtual ~DailyChest() = default;
  /// Coins in the next one.
  virtual int GetCurrentReward() const { return 0; }
};
