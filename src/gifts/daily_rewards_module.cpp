/*
 * Turns the text settings of the daily rewards into days, rewards and a wrapping mode. The texts
 * are parsed again on each call, and nothing parsed is kept. Unreadable text leads to a default, a
 * skipped entry or an empty reward, so callers need no error handling.
 */
#include "gifts/daily_rewards_module.h"

#include "common/core/collections.h"
#include "common/core/conversions.h"
#include "engine/core/log.h"

namespace Common::Managers {

// By default, day 2 has no reward and the calendar loops after day 7.
REGISTER_MODULE(DailyRewardsModule, "1,3,4,5,6,7", WrappingMode::Loop)

DailyRewardsModule::DailyRewardsModule(const std::string& defaultRewardingDays,
                                       WrappingMode defaultWrapping)
    : defaultDays_(defaultRewardingDays),
      days_(this, "daily.rewards.days", defaultRewardingDays),
      wrapping_(this, "daily.rewards.wraping", std::string(engine::NameOf(defaultWrapping))) {
  // Kind 0 means no reward, so a day stays empty until the settings give it one.
  for (int day = 1; day <= MAX_REWARDS_CONFIGS; ++day) Declare(KeyOfReward(day), "0;0");
}

WrappingMode DailyRewardsModule::Wrapping() const {
  const std::string& text = wrapping_();
  for (const auto& [name, mode] : NamedValues(WrappingMode()))
    if (EqualIgnoringCase(name, text)) return mode;
  engine::Log::Error("DailyRewardsModule: Wrapping(): wrong string to enum WrappingMode\n", text);
  return WrappingMode::Loop;
}

std::vector<int> DailyRewardsModule::RewardingDays() const {
  auto days = Days(days_());
  // The defaults apply only if no number could be read; a partly readable list is used as it is.
  return days.empty() ? Days(defaultDays_) : days;
}

std::vector<int> DailyRewardsModule::Days(const std::string& all) {
  std::vector<int> days;
  int index = 0;
  for (auto part : Split(all, ',')) {
    // "1,x,3" gives the days 1 and 3, and a warning for index 1.
    if (auto day = ToNumber<int>(part))
      days.push_back(*day);
    else
      engine::Log::Warning("Daily_Rewards_Module: wrong rewarding days format at split ", index,
                           ": given string is ", part, "; all string is ", all);
    ++index;
  }
  return days;
}

// This takes the last listed day, not the largest, so the list must ascend: "1,7,3" would end the
// calendar at 3. The minimum of 1 keeps the modulo in daysInRowWrapped valid.
int DailyRewardsModule::MaxDaysInRow() const { return std::max(1, GetLastItem(RewardingDays())); }

DailyRewardsModule::RewardConfig DailyRewardsModule::RewardConfigForDay(int day) const {
  std::string reward = settings().GetString(KeyOfReward(day), "");
  auto parts = Split(reward, ';');
  // The empty result has kind 0 and also day 0. A good text such as "6;5" for day 3 gives kind 6,
  // count 5, day 3.
  if (parts.size() < 2) return {};
  return {ToInt(parts[0], 0), ToInt(parts[1], 0), day};
}

std::vector<DailyRewardsModule::RewardConfig> DailyRewardsModule::RewardConfigs() const {
  std::vector<RewardConfig> configs;
  for (int day = 1; day <= MAX_REWARDS_CONFIGS; ++day) configs.push_back(RewardConfigForDay(day));
  return configs;
}

}  // namespace Common::Managers
