#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// What happens when a streak passes the last rewarding day: it starts again at day 1 (Loop), stays
/// at the last day (Clamped), or goes on without rewards (None).
enum class WrappingMode { Loop, Clamped, None };
DESCRIBE_ENUM(WrappingMode, Loop, Clamped, None)

/// The settings of the daily rewards.
class DailyRewardsModule : public ModelModule {
 public:
  static constexpr int MAX_REWARDS_CONFIGS = 31;

  struct RewardConfig {
    int id = 0;  // the kind of reward, as a value of the enum DailyRewards; 0 for none
    int count = 0;
    int day = 0;
  };

  DailyRewardsModule(const std::string& defaultRewardingDays, WrappingMode defaultWrapping);

  const Setting<bool> Enable{this, "daily.rewards.enable", false};
  WrappingMode Wrapping() const;
  /// The days of a streak that have a reward; the default days if the settings name none.
  std::vector<int> RewardingDays() const;
  /// The last day of a streak that has a reward; at least 1. The streak itself can be longer.
  int MaxDaysInRow() const;
  RewardConfig RewardConfigForDay(int day) const;
  /// The rewards of the days 1 to 31, also those that are empty.
  std::vector<RewardConfig> RewardConfigs() const;

  bool IsDownloaded() const { return downloadedModel_; }
  void OnModelDownloaded() override {
    downloadedModel_ = true;
    ModelModule::OnModelDownloaded();
  }

 private:
  static std::string KeyOfReward(int day) { return "daily.rewards.rewards." + std::to_string(day); }

  static std::vector<int> Days(const std::string& all);

  const std::string defaultDays_;
  const Setting<std::string> days_, wrapping_;
  bool downloadedModel_ = false;
};

}  // namespace Common::Managers
