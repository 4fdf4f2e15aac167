#pragma once

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/daily_rewards_module.h"
#include "gifts/gift_flight.h"

/// Counts the streak of days on which the game was played, and gives a box with a reward for each
/// day of it. A missed day resets the streak.
class DailyRewardsManager : public Common::Managers::Manager {
 public:
  using RewardConfig = Common::Managers::DailyRewardsModule::RewardConfig;

  // For testing: while this and `useCustomRewards` are both true, every box holds `customReward`.
  bool debugEnable = true;
  bool useCustomRewards = false;
  /// A test reward as "kind;count", with the kind as a number, such as "6;5".
  std::string customReward;
  DESCRIBE(DailyRewardsManager, Manager, debugEnable, useCustomRewards, customReward)

  /// The length of the streak in days, including today. A call records today as played.
  int daysInRow();
  /// Today's day in the calendar of rewards, from 1. It is the length of the streak, looped or
  /// clamped as WrappingMode says.
  int daysInRowWrapped();
  bool hasRewardToday();
  /// Whether today's reward was claimed. If the clock was set back, a call records the present
  /// day as claimed.
  bool hasClaimedToday();
  RewardConfig todayRewardConfig();
  /// The rewards of all days that have one, in the order of the days.
  std::vector<RewardConfig> FiltredRewardConfigs() const;
  /// True if the player took that day's reward in the current round of the calendar.
  bool WasClaimed(const RewardConfig& box);

  /// Gives today's reward in one store transaction that is written soon after, and returns its
  /// pictures. Returns an empty list if there is nothing to claim.
  Gifts Claim();

  void Init() override { daysInRow(); }

 private:
  PaidTimes paidDays_{"DRLastClaimed", 1};
};
