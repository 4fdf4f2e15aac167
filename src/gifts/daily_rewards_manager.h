#pragma once

#include "economy/paid_times.h"
#include "framework/managers/manager.h"
#include "gifts/daily_rewards_module.h"
#include "gifts/gift_flight.h"

/// Gifts for playing day after day: a box for each day of a row. A day that is left out begins the
/// row anew.
class DailyRewardsManager : public Common::Managers::Manager {
 public:
  using RewardConfig = Common::Managers::DailyRewardsModule::RewardConfig;

  // For trying out a reward: while both switches are on, every box holds `customReward`.
  bool debugEnable = true;
  bool useCustomRewards = false;
  std::string customReward;  // the number of a DailyRewards kind and a count, such as "6;5"
  DESCRIBE(DailyRewardsManager, Manager, debugEnable, useCustomRewards, customReward)

  /// Days without a gap on which the game was played, with today.
  int daysInRow();
  /// Where today stands among the boxes.
  int daysInRowWrapped();
  bool hasRewardToday();
  bool hasClaimedToday();
  RewardConfig todayRewardConfig();
  /// The boxes, in the order of their days.
  std::vector<RewardConfig> FiltredRewardConfigs() const;
  /// The player took the gift of that box, in this row.
  bool WasClaimed(const RewardConfig& box);

  /// Gives the player what is in today's box, once, and answers with it. It is on disk when
  /// this returns.
  Gifts Claim();

  void Init() override { daysInRow(); }

 private:
  PaidTimes paidDays_{"DRLastClaimed", 1};
};
