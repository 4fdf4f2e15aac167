#include "worlds/daily_event_manager.h"

#include "common/core/calendar.h"
#include "engine/store/store.h"
#include "worlds/storage/saved_world_manager.h"

REGISTER_COMPONENT(DailyEventManager)

int DailyEventManager::currentDay() {
  constexpr int FirstDay = 4;  // 1970 began on a Thursday
  return static_cast<int>((Today() + FirstDay) % 7);
}

void DailyEventManager::Init() {
  constexpr int Days = 7;
  if (!Contains<SavedWorldManager>()) return;
  auto& worlds = Get<SavedWorldManager>();
  if (worlds.worldCount == Days) worlds.SetCurrentWorldDataIndex(currentDay());
}

bool DailyEventManager::ShouldShowEventOver() {
  constexpr auto Key = "Dressup.lastDayPlayed";
  const int today = currentDay(), last = engine::Store::GetInt(Key, -1);
  engine::Store::Set(Key, today);
  return !std::exchange(shownToday_, true) && last != -1 && last != today;
}
