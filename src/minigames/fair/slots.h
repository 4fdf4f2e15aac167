// The odds and the payouts of a slot machine, without any scene.
#pragma once

#include <vector>

#include "engine/core/describe.h"

/// The prize for a row of one symbol. `rewardId` is a resource id, or the factor of a multiplier.
struct RewardSettings {
  enum class RewardType { Resource, Multiplier };
  RewardType rewardType = RewardType::Resource;
  int rewardId = 0;
  DESCRIBE(RewardSettings, void, rewardType, rewardId)
};
DESCRIBE_ENUM_IN(RewardSettings, RewardType, Resource, Multiplier)

struct RewardsSteps {
  int minCount = 2;  // the equal symbols in a row that this payout needs
  int rewardCount = 1;
  DESCRIBE(RewardsSteps, void, minCount, rewardCount)
};

/// Decides how a spin is drawn: by chance, always as a full row, or always as some winning row.
enum class WinType { Random, AlwaysMax, AlwaysMin };
DESCRIBE_ENUM(WinType, Random, AlwaysMax, AlwaysMin)

struct RewardsConfig {
  std::vector<RewardSettings> resourcesId;  // the prize for each symbol on the reels
  RewardsSteps rewardsStepsAlwaysMax;       // the payout of a spin drawn with WinType::AlwaysMax
  /// The payouts of spins drawn with any WinType but AlwaysMax, by ascending minCount.
  std::vector<RewardsSteps> rewardsStepsOther{};
  DESCRIBE(RewardsConfig, void, resourcesId, rewardsStepsAlwaysMax, rewardsStepsOther)
  REQUIRED(resourcesId, rewardsStepsOther)

  int minToWin() const { return rewardsStepsOther.empty() ? 1 : rewardsStepsOther[0].minCount; }
  int slotsCount() const { return static_cast<int>(resourcesId.size()); }
  int GetRewardsCount(int inRow) const;
  int WinCount(WinType mode, int inRow) const;
};

struct SpinResult {
  std::vector<int> symbols{};  // the symbol on each reel
  bool win = false;
  int symbol = 0, count = 0;  // the winning row's symbol and its length
};

/// Thresholds for the random number from 0 to 1 that decides a WinType::Random spin. From
/// RANDOM_ALWAYS_WIN up it wins a full row, from RANDOM_ALWAYS_MIN up a row of any winning length,
/// and below that it loses.
constexpr float RANDOM_ALWAYS_WIN = 0.95f, RANDOM_ALWAYS_MIN = 0.75f;
/// Draws the result of a spin. `rewards` must have at least two symbols.
SpinResult RandomSlots(const RewardsConfig& rewards, WinType mode, int reels);

/// The probabilities, from 0 to 1, with which RandomSlots draws any win and a full row.
struct SpinChances {
  float win, fullRow;
};
SpinChances ChancesOf(const RewardsConfig& rewards, WinType mode, int reels);
