/*
 * Keeps two records in the store: the streak of played days, which daysInRow updates on its first
 * call of a day, and the days whose reward was claimed. The wrapping rule folds the streak into a
 * calendar day, which is matched against the configured boxes; Claim then pays that box through
 * GiveDailyReward. Playing without claiming still extends the streak.
 */
#include "gifts/daily_rewards_manager.h"

#include <chrono>

#include "common/core/calendar.h"
#include "common/core/conversions.h"
#include "engine/core/log.h"
#include "framework/config/model_manager.h"
#include "gifts/daily_gifts.h"

REGISTER_COMPONENT(DailyRewardsManager)

using Common::Managers::DailyRewardsModule, Common::Managers::WrappingMode;

namespace {
const DailyRewardsModule& RewardRules() { return Gameplay::ModelManager::Of<DailyRewardsModule>(); }

/// Writes a day of the calendar as "7-3-2024".
std::string DateText(std::int64_t day) {
  const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(day))};
  return engine::Join(unsigned(date.day()), "-", unsigned(date.month()), "-", int(date.year()));
}

/// Parses a date that DateText wrote. Returns `orElse` for any other text.
std::int64_t DayOfDate(std::string_view text, std::int64_t orElse) {
  const auto parts = Split(text, '-');
  if (parts.size() != 3) return orElse;
  // A part that is not a number becomes 0, which is no valid day or month, so ok() rejects it just
  // as it rejects 31-2-2024.
  const auto date = std::chrono::year(ToInt(parts[2], 0)) / ToInt(parts[1], 0) / ToInt(parts[0], 0);
  return date.ok() ? std::chrono::sys_days(date).time_since_epoch().count() : orElse;
}
}  // namespace

int DailyRewardsManager::daysInRow() {
  constexpr auto LastDay = "DRLastLog", Row = "DRLogSpan";
  // A missing or unreadable date counts as yesterday, so the stored streak goes on instead of
  // being reset.
  const std::int64_t today = Today(), last = DayOfDate(engine::Store::GetText(LastDay), today - 1);
  if (last != today) {
    // With a streak of 4 stored on 7 March, 8 March gives 5 and 10 March gives 1. A clock set back
    // to an earlier day also gives 1.
    engine::Store::Set(Row, last == today - 1 ? engine::Store::GetInt(Row) + 1 : 1);
    engine::Store::Set(LastDay, DateText(today));
  }
  return engine::Store::GetInt(Row, 1);
}

int DailyRewardsManager::daysInRowWrapped() {
  const int days = std::max(daysInRow(), 1), last = RewardRules().MaxDaysInRow();
  switch (RewardRules().Wrapping()) {
    case WrappingMode::Loop:
      // With 7 as the last day, a streak of 7 stays 7 and 8 becomes 1. MaxDaysInRow is at least 1,
      // so this never divides by zero.
      return (days - 1) % last + 1;
    case WrappingMode::Clamped:
      return std::min(days, last);
    default:
      return days;
  }
}

bool DailyRewardsManager::hasClaimedToday() { return paidDays_.UpdateNext(Today()) != Today(); }

bool DailyRewardsManager::hasRewardToday() {
  // hasClaimedToday comes last because it can write to the store; it is not called if rewards are
  // disabled or today has no box.
  return RewardRules().Enable() && todayRewardConfig().id != 0 && !hasClaimedToday();
}

DailyRewardsManager::RewardConfig DailyRewardsManager::todayRewardConfig() {
  const int today = daysInRowWrapped();
  for (const RewardConfig& box : FiltredRewardConfigs())
    if (box.day == today) return box;
  return {};
}

std::vector<DailyRewardsManager::RewardConfig> DailyRewardsManager::FiltredRewardConfigs() const {
  std::vector<RewardConfig> boxes;
  const auto days = RewardRules().RewardingDays();
  if (debugEnable && useCustomRewards) {
    // With "6;5", each rewarding day holds 5 of kind 6. A text without exactly two parts leaves
    // the calendar empty.
    if (const auto parts = Split(customReward, ';'); parts.size() == 2)
      for (int day : days) boxes.push_back({ToInt(parts[0], 0), ToInt(parts[1], 0), day});
    return boxes;
  }
  // RewardConfigs runs from day 1 upwards, so a day that is listed twice still gets one box.
  for (const RewardConfig& box : RewardRules().RewardConfigs())
    if (box.id != 0 && std::ranges::count(days, box.day) > 0) boxes.push_back(box);
  return boxes;
}

bool DailyRewardsManager::WasClaimed(const RewardConfig& box) {
  // On calendar day 4, the box of day 3 lies 1 day back, so yesterday is looked up among the paid
  // days. A later box gives a negative number and counts as not taken.
  const int before = daysInRowWrapped() - box.day;
  return before >= 0 && before < daysInRow() && paidDays_.Has(Today() - before);
}

Gifts DailyRewardsManager::Claim() {
  if (!hasRewardToday()) return {};
  Gifts gifts;
  // The paid day and the reward belong to one transaction, so that neither is stored without the
  // other.
  engine::Store::Transaction([&] {
    const RewardConfig box = todayRewardConfig();
    paidDays_.Add(Today());
    gifts = GiveDailyReward(static_cast<DailyRewards>(box.id), box.count);
  });
  engine::Store::WriteSoon();
  return gifts;
}
