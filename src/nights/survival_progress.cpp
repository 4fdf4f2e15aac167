#include "nights/survival_progress.h"

#include "sky/sun_controller.h"
#include "worlds/storage/world_player_prefs.h"

namespace Gameplay::SurvivalProgress {

namespace {
constexpr auto TotalWavesKey = "totalWaves", WaveKey = "wave", LoopKey = "loopIteration";
constexpr auto SurvivedKey = "global.survivedTime", TimeOfDayKey = "nights.timeOfDay";

WorldPlayerPrefs& Prefs() { return WorldPlayerPrefs::get(); }
}  // namespace

int TotalWaves() { return Prefs().GetInt(TotalWavesKey, 0); }
Turn NextTurn() { return {Prefs().GetInt(WaveKey, 0), Prefs().GetInt(LoopKey, 0)}; }

void AdvanceWave(int waves, int initialWaves) {
  const int totalWaves = TotalWaves() + 1;
  const Turn turn = Turn::Of(totalWaves, waves, initialWaves);
  Prefs().SetInt(TotalWavesKey, totalWaves);
  Prefs().SetInt(WaveKey, turn.wave);
  Prefs().SetInt(LoopKey, turn.loop);
}

float SurvivedTime() { return Prefs().GetFloat(SurvivedKey, 0); }

void RestoreClock(SunController& sun) {
  sun.SetCurrentTimeOfDay(Prefs().GetFloat(TimeOfDayKey, sun.gameStartTimeOfDay));
}

void CountTime(const SunController& sun) {
  // If the time of day changes by more than this part of a day at once, the clock was set, and the
  // change doesn't count as survived time.
  constexpr float MaxStep = 0.01f;
  const float now = sun.currentTimeOfDay(), passed = now - Prefs().GetFloat(TimeOfDayKey, now);
  Prefs().SetFloat(TimeOfDayKey, now);
  if (passed > 0 && passed < MaxStep) Prefs().SetFloat(SurvivedKey, SurvivedTime() + passed);
}

void RewindClock(SunController& sun, float timeOfDay) {
  float undone = sun.currentTimeOfDay() - timeOfDay;
  if (undone < 0) undone += 1;  // midnight lies between the two times
  Prefs().SetFloat(SurvivedKey, std::max(SurvivedTime() - undone, 0.0f));
  Prefs().SetFloat(TimeOfDayKey, timeOfDay);
  sun.SetCurrentTimeOfDay(timeOfDay);
}

void Reset() {
  for (const char* key : {TotalWavesKey, WaveKey, LoopKey, SurvivedKey, TimeOfDayKey})
    Prefs().DeleteKey(key);
}

}  // namespace Gameplay::SurvivalProgress
