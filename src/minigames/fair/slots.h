// What a machine with reels shows, and what it pays. Knows no machine.
#pragma once

#include <vector>

#include "engine/core/describe.h"

/// What a row of that symbol wins: resources of that id, or so many times the next win.
struct RewardSettings {
  enum class RewardType { Resource, Multiplier };
  RewardType rewardType = RewardType::Resource;
  int rewardId = 0;
  DESCRIBE(RewardSettings, void, rewardType, rewardId)
};
DESCRIBE_ENUM_IN(RewardSettings, RewardType, Resource, Multiplier)

struct RewardsSteps {
  int minCount = 2;  // equal symbols
  int rewardCount = 1;
  DESCRIBE(RewardsSteps, void, minCount, rewardCount)
};

/// Always a full row, always some row, or as luck will have it.
enum class WinType { Random, AlwaysMax, AlwaysMin };
DESCRIBE_ENUM(WinType, Random, AlwaysMax, AlwaysMin)

struct RewardsConfig {
  std::vector<RewardSettings> resourcesId;        // one for each symbol
  RewardsSteps rewardsStepsAlwaysMax;             // where every spin is a full row
  std::vector<RewardsSteps> rewardsStepsOther{};  // the smallest row first
  DESCRIBE(RewardsConfig, void, resourcesId, rewardsStepsAlwaysMax, rewardsStepsOther)
  REQUIRED(resourcesId, rewardsStepsOther)

  int minToWin() const { return rewardsStepsOther.empty() ? 1 : rewardsStepsOther[0].minCount; }
  int slotsCount() const { return static_cast<int>(resourcesId.size()); }
  int GetRewardsCount(int inRow) const;
  int WinCount(WinType mode, int inRow) const;
};

struct SpinResult {
  std::vector<int> symbols{};  // of each reel
  bool win = false;
  int symbol = 0, count = 0;  // of the row that wins
};

/// Of 100 random spins, 5 win a full row and 20 some row, be it full or not; the others have no two
/// alike side by side.
constexpr float RANDOM_ALWAYS_WIN = 0.95f, RANDOM_ALWAYS_MIN = 0.75f;
/// Needs two symbols or more.
SpinResult RandomSlots(const RewardsConfig& rewards, WinType mode, int reels);

/// The probabilities, from 0 to 1, with which RandomSlots draws any win and a full row.
struct SpinChances {
  float win, fullRow;
};
SpinChances ChancesOf(const RewardsConfig& rewards, WinType mode, int reels);
