/*
 * Adds the time that has passed to a running total at intervals, and writes it to the store.
 */
#include "framework/managers/total_playtime_manager.h"

#include "engine/core/clock.h"
#include "engine/store/store.h"

namespace Common::Managers {

REGISTER_COMPONENT(TotalPlaytimeManager)

int TotalPlaytimeManager::GetTotalPlaytime() {
  return engine::Store::GetInt(TOTAL_PLAYTIME_PREF_KEY);
}

// Without this, the first write would replace the stored total with this run's time alone.
void TotalPlaytimeManager::OnStart() { timeSinceFirstStartup_ = GetTotalPlaytime(); }

void TotalPlaytimeManager::OnGui() {
  double now = engine::Clock::SinceStart();
  if (now <= lastCheckTime_ + checkingFrequencyInSecs) return;
  timeSinceFirstStartup_ += now - lastCheckTime_;
  lastCheckTime_ = now;
  // Whole seconds are stored: 61.9 becomes 61. Time since the last write is lost when the game
  // ends.
  engine::Store::Set(TOTAL_PLAYTIME_PREF_KEY, static_cast<int>(timeSinceFirstStartup_));
}

}  // namespace Common::Managers
