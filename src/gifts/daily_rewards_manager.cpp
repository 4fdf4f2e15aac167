#include "gifts/daily_rewards_manager.h"

#include "common/core/calendar.h"
#include "framework/config/model_manager.h"
#include "gifts/daily_gifts.h"

REGISTER_COMPONENT(DailyRewardsManager)

using Common::Managers::DailyRewardsModule, Common::Managers::WrappingMode;

namespace {
const DailyRewardsModule& RewardRules() { return Gameplay::ModelManager::Of<DailyRewardsModule>(); }
}  // namespace

int DailyRewardsManager::daysInRow() {
  constexpr auto LastDay = "DRLastLog", Row = "DRLogSpan";
  const int today = static_cast<int>(Today()), last = engine::Store::GetInt(LastDay, today - 1);
  if (last != today) {
    engine::Store::Set(Row, last == today - 1 ? engine::Store::GetInt(Row) + 1 : 1);
    engine::Store::Set(LastDay, today);
  }
  return engine::Store::GetInt(Row, 1);
}

int DailyRewardsManager::daysInRowWrapped() {
  const int days = std::max(daysInRow(), 1), last = RewardRules().MaxDaysInRow();
  switch (RewardRules().Wrapping()) {
    case WrappingMode::Loop:
      return (days - 1) % last + 1;
    case WrappingMode::Clamped:
      return std::min(days, last);
    default:
      return days;
  }
}

bool DailyRewardsManager::hasClaimedToday() { return paidDays_.Next(Today()) != Today(); }

bool DailyRewardsManager::hasRewardToday() {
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
  for (const RewardConfig& box : RewardRules().RewardConfigs())
    if (box.id != 0 && std::ranges::count(days, box.day) > 0) boxes.push_back(box);
  return boxes;
}

bool DailyRewardsManager::WasClaimed(const RewardConfig& box) {
  const int before = daysInRowWrapped() - box.day;
  return before >= 0 && before < daysInRow() && paidDays_.Has(Today() - before);
}

Gifts DailyRewardsManager::Claim() {
  if (!hasRewardToday()) return {};
  Gifts gifts;
  engine::Store::Together([&] {
    const RewardConfig box = todayRewardConfig();
    paidDays_.Add(Today());
    gifts = GiveDailyReward(static_cast<DailyRewards>(box.id), box.count);
  });
  engine::Store::WriteSoon();
  return gifts;
}
