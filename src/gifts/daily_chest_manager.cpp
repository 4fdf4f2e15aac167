/*
 * Runs a chest that can be opened again after a waiting time. Opening it pays the reward, raises
 * the stored count and records the time in openings_, from which the next wait is worked out. The
 * reminders are then scheduled anew from that wait.
 */
#include "gifts/daily_chest_manager.h"

#include "economy/local_notifications_manager.h"
#include "engine/core/clock.h"
#include "engine/device.h"
#include "framework/config/model_manager.h"
#include "framework/config/translations_manager.h"
#include "framework/stats/stats_manager.h"
#include "ports/soft_currency.h"

REGISTER_COMPONENT(DailyChestManager)

using Common::Managers::DailyChestSettingsModule, Common::Managers::LocalNotificationsManager;
using Common::Managers::StatsManager;

namespace {
constexpr auto OpenedCount = "daily.chest.opened.count", Multiplier = "daily.chest.multiplier";

const DailyChestSettingsModule& ChestRules() {
  return Gameplay::ModelManager::Of<DailyChestSettingsModule>();
}
std::int64_t Now() { return static_cast<std::int64_t>(engine::Clock::UtcNow()); }
}  // namespace

std::int64_t DailyChestManager::UpdateSecondsToWait() {
  // The interval is read from the settings on each call, so the wait follows their current value.
  openings_.SetInterval(ChestRules().GetTimeToNextChest());
  const std::int64_t now = Now();
  return openings_.UpdateNext(now) - now;
}

bool DailyChestManager::TryOpenChest() {
  if (!IsChestReadyToOpen()) return false;
  // Payment, count and opening time belong together, so they change in one store transaction. The
  // reminders come after it because they depend on the new opening time.
  engine::Store::Transaction([&] {
    SoftCurrency::get().OnSoftCurrencyChange(GetCurrentReward());
    engine::Store::Set(OpenedCount, GetOpenedChestCount() + 1);
    openings_.Add(Now());
  });
  engine::Store::WriteSoon();
  ScheduleNotifications();
  if (Contains<StatsManager>()) Get<StatsManager>().DailyChestOpened();
  return true;
}

int DailyChestManager::GetOpenedChestCount() const { return engine::Store::GetInt(OpenedCount); }

float DailyChestManager::GetDailyChestMultiplier() const {
  return engine::Store::GetFloat(Multiplier, 1);
}
void DailyChestManager::SetDailyChestMultiplier(float multiplier) {
  engine::Store::Set(Multiplier, multiplier);
}

// The cast drops the fraction: a prize of 25 with a multiplier of 1.5 pays 37.
int DailyChestManager::RewardOf(int chest) const {
  return static_cast<int>(static_cast<float>(ChestRules().GetPrize(chest)) *
                          GetDailyChestMultiplier());
}

void DailyChestManager::ScheduleNotifications() {
  if (!Contains<LocalNotificationsManager>()) return;
  constexpr int Day = 86400, Evening = 18 * 3600, LastReminder = 32;
  auto& reminders = Get<LocalNotificationsManager>();
  // Clears the earlier reminders first, since their times no longer fit.
  reminders.CancelNotifications("daily.chest.");
  auto remind = [&](int number, double time) {
    const std::string key = "daily.chest.notfication.";
    // Reminders from number 3 on share the text of number 3.
    reminders.ScheduleLocalNotification(
        key + std::to_string(number), engine::Device::ApplicationName(),
        Common::Managers::TranslationsManager::GetText(key + std::to_string(std::min(number, 3)),
                                                       "Your chest is full!"),
        time);
  };
  const double full = static_cast<double>(Now() + UpdateSecondsToWait());
  const double later = full + ChestRules().GetSecondNotificationDelay();
  remind(1, full);
  remind(2, later);
  const double offset = engine::Clock::LocalOffset(later);
  // Rounds down to midnight in local time, then converts back to UTC. With later at 100000 and an
  // offset of 7200, local time is 107200, its midnight 86400, and the result 79200. Reminder 3
  // falls at 18:00 on the following local day, and the rest follow at one-day steps up to number
  // 32.
  const double midnight = std::floor((later + offset) / Day) * Day - offset;
  for (int i = 3; i <= LastReminder; ++i) remind(i, midnight + (i - 2) * Day + Evening);
}
