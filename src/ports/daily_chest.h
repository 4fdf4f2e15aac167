#pragma once

#include "common/core/port.h"

/// The free chest of coins, which can be opened again after a cooldown.
struct DailyChest : Common::Port<DailyChest> {
  virtual ~DailyChest() = default;
  /// Returns the coins in the next free chest; 0 in an edition without free chests.
  virtual int GetCurrentReward() const { return 0; }
};
