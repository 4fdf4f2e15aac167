#include "worlds/daily_event_manager.h"

#include "common/core/calendar.h"
#include "engine/store/store.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(DailyEventManager)

int DailyEventManager::currentDay() {
  // Days are counted from 1 January 1970. That was a Thursday, which is day 4 of a week that starts
  // with Sunday as day 0.
  constexpr int FirstDay = 4;
  return static_cast<int>((Today() + FirstDay) % 7);
}

void DailyEventManager::Init() {
  constexpr int Days = 7;
  if (!Contains<SavedWorldManager>()) return;
  auto& worlds = Get<SavedWorldManager>();
  if (worlds.worldCount != Days) return;
  const auto& all = worlds.worlds();
  const auto today = std::ranges::find(all, currentDay(), &WorldData::ShippedNumber);
  worlds.SetCurrentWorldDataIndex(static_cast<int>(today - all.begin()));
}

bool DailyEventManager::ShouldShowWardrobe() { return daysPlayed_.UpdateNext(Today()) == Today(); }

bool DailyEventManager::ShouldShowEventOver() {
  constexpr auto LastWeekday = "Dressup.lastDayPlayed";
  // If the game runs past midnight, the new day's prize is given at the next start.
  if (std::exchange(shownToday_, true) || !ShouldShowWardrobe()) return false;
  const bool playedBefore = engine::Store::Has(LastWeekday);
  engine::Store::Set(LastWeekday, currentDay());
  daysPlayed_.Add(Today());
  return playedBefore;
}
