#pragma once

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/daily_chest_settings_module.h"
#include "ports/daily_chest.h"

/// The free chest of coins, which can be opened again after a cooldown. Each opening pays the next
/// prize of DailyChestSettingsModule's list.
class DailyChestManager : public Common::Managers::Manager, public DailyChest {
 public:
  DESCRIBE(DailyChestManager, Manager)

  /// Returns the seconds until the chest can be opened. If the clock was set back, the cooldown
  /// begins again.
  std::int64_t UpdateSecondsToWait();
  bool IsChestReadyToOpen() { return UpdateSecondsToWait() == 0; }
  /// Gives the player the chest's coins and starts the cooldown, in one store transaction. Returns
  /// false and does nothing during the cooldown.
  bool TryOpenChest();

  int GetOpenedChestCount() const;
  /// The coins in the next chest, with the multiplier applied.
  int GetCurrentReward() const override { return RewardOf(GetOpenedChestCount()); }
  int GetLastReward() const { return RewardOf(GetOpenedChestCount() - 1); }
  /// The stored factor for the free chest's coins: 1 until a pack raises it.
  float GetDailyChestMultiplier() const;
  void SetDailyChestMultiplier(float multiplier);

  /// Schedules the local notifications: one when the chest is full, one a few hours later, and then
  /// one on each of the next 30 evenings.
  void ScheduleNotifications();

  void Init() override { ScheduleNotifications(); }

 private:
  int RewardOf(int chest) const;

  PaidTimes openings_{"daily.chest.opened.times", 1};
};
