/*
 * Loads the stored play time, adds the game time of each frame, and saves the sum at intervals.
 */
#include "common/scene/time_controller.h"

#include "engine/core/clock.h"
#include "engine/store/store.h"

REGISTER_COMPONENT(TimeController)

void TimeController::OnStart() { gameplayTime_ = engine::Store::GetInt(GAMEPLAY_TIME_PREF_KEY); }

void TimeController::OnFrame() {
  gameplayTime_ += engine::Clock::Delta();
  double now = engine::Clock::SinceStart();
  if (now <= lastCheckTime_ + checkingFrequencyInSecs) return;
  lastCheckTime_ = now;
  // The stored value loses its fraction, but `gameplayTime_` keeps it during the run.
  engine::Store::Set(GAMEPLAY_TIME_PREF_KEY, static_cast<int>(gameplayTime_));
}
