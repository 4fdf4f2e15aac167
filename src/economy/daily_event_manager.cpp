/*
 * Compares today's local weekday with the one that the previous call stored, and reports a
 * difference once.
 */
#include "economy/daily_event_manager.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/store/store.h"

REGISTER_COMPONENT(DailyEventManager)

int DailyEventManager::currentDay() {
  constexpr int FirstDay = 4;  // 1970 began on a Thursday
  const double now = engine::Clock::UtcNow();
  return static_cast<int>(std::floor((now + engine::Clock::LocalOffset(now)) / 86400) + FirstDay) %
         7;
}

bool DailyEventManager::ShouldShowEventOver() {
  constexpr auto Key = "Dressup.lastDayPlayed";
  const int today = currentDay(), last = engine::Store::GetInt(Key, -1);
  engine::Store::Set(Key, today);
  // std::exchange runs first, so the first call uses up the report even when it returns false.
  return !std::exchange(shownToday_, true) && last != -1 && last != today;
}
