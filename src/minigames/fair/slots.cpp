/*
 * Draws the symbols of a spin and works out the matching payouts and odds. RandomSlots turns a
 * Random spin into a loss, a small win or a full row. ChancesOf restates the same thresholds and
 * row lengths as probabilities, so the two must change together.
 */
#include "minigames/fair/slots.h"

#include <algorithm>

#include "engine/core/math.h"

int RewardsConfig::GetRewardsCount(int inRow) const {
  int count = 0;
  // The last step reached wins, which is why the steps must ascend; a row below the first pays 0.
  for (const RewardsSteps& step : rewardsStepsOther)
    if (step.minCount <= inRow) count = step.rewardCount;
  return count;
}

int RewardsConfig::WinCount(WinType mode, int inRow) const {
  return mode == WinType::AlwaysMax ? rewardsStepsAlwaysMax.rewardCount : GetRewardsCount(inRow);
}

SpinResult RandomSlots(const RewardsConfig& rewards, WinType mode, int reels) {
  using engine::Random::Range;
  auto otherSymbol = [&](int symbol) {
    // Skips `symbol` evenly: with 4 symbols and `symbol` 2, a drawn 2 becomes 3.
    const int drawn = Range(0, rewards.slotsCount() - 1);
    return drawn < symbol ? drawn : drawn + 1;
  };
  if (mode == WinType::Random) {
    const float roll = Range(0.0f, 1.0f);
    if (roll < RANDOM_ALWAYS_MIN) {
      SpinResult loss{.symbols = {Range(0, rewards.slotsCount())}};
      while (static_cast<int>(loss.symbols.size()) < reels)
        loss.symbols.push_back(otherSymbol(loss.symbols.back()));
      return loss;
    }
    mode = roll >= RANDOM_ALWAYS_WIN ? WinType::AlwaysMax : WinType::AlwaysMin;
  }
  SpinResult win{.win = true, .symbol = Range(0, rewards.slotsCount()), .count = reels};
  if (mode == WinType::AlwaysMin) win.count = Range(std::min(rewards.minToWin(), reels), reels + 1);
  // Other symbols on every reel first, so that the row can't run longer than win.count.
  for (int i = 0; i < reels; ++i) win.symbols.push_back(otherSymbol(win.symbol));
  std::fill_n(win.symbols.begin() + Range(0, reels - win.count + 1), win.count, win.symbol);
  return win;
}

SpinChances ChancesOf(const RewardsConfig& rewards, WinType mode, int reels) {
  const float fullAmongSmallWins = 1 / float(reels - std::min(rewards.minToWin(), reels) + 1);
  if (mode == WinType::AlwaysMax) return {1, 1};
  if (mode == WinType::AlwaysMin) return {1, fullAmongSmallWins};
  // With 5 reels and a minimum of 3, a full row has 0.05 + 0.2 / 3, about 0.117.
  return {1 - RANDOM_ALWAYS_MIN,
          1 - RANDOM_ALWAYS_WIN + (RANDOM_ALWAYS_WIN - RANDOM_ALWAYS_MIN) * fullAmongSmallWins};
}
