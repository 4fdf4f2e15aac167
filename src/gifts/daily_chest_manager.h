#pragma once

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/daily_chest_settings_module.h"
#include "ports/daily_chest.h"

/// A free chest of coins that fills up again after it was opened. Each one holds the next prize of
/// the settings.
class DailyChestManager : public Common::Managers::Manager, public DailyChest {
 public:
  DESCRIBE(DailyChestManager, Manager)

  bool IsChestReadyToOpen() { return SecondsToWait() == 0; }
  std::int64_t SecondsToWait();
  /// Pays the player, once. It is on disk when this returns. False if it isn't full yet.
  bool TryOpenChest();

  int GetOpenedChestCount() const;
  /// Coins in the next chest, and in the one before it.
  int GetCurrentReward() const override { return RewardOf(GetOpenedChestCount()); }
  int GetLastReward() const { return RewardOf(GetOpenedChestCount() - 1); }
  /// Multiplies all prizes from now on.
  float GetDailyChestMultiplier() const;
  void SetDailyChestMultiplier(float multiplier);

  /// Reminders, for where the player allows them: when it is full, once more on that day, and then
  /// each evening of a month.
  void ScheduleNotifications();

  void Init() override { ScheduleNotifications(); }

 private:
  int RewardOf(int chest) const;

  PaidTimes openings_{"daily.chest.opened.times", 1};
};
