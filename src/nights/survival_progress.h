// How far the player has come in the loaded world: the time of day, the time survived and the
// waves. All of it is stored with the world, so these functions keep no state of their own.
#pragma once

#include "nights/wave_spawner.h"

class SunController;

namespace Gameplay::SurvivalProgress {

/// The number of nights that the player has survived.
int TotalWaves();
/// The wave of enemies for the current night; by day, for the coming night.
Turn NextTurn();
/// Counts a survived night, and moves on to the next wave of enemies. `waves` is the number of
/// waves; the first `initialWaves` of them are played once and the others repeat.
void AdvanceWave(int waves, int initialWaves);

/// The time that the player has survived, in days.
float SurvivedTime();
/// Sets the sun to the world's stored time of day; in a new world, to the sun's start time.
void RestoreClock(SunController& sun);
/// Stores the sun's time of day, and adds what has passed since the last call to SurvivedTime.
void CountTime(const SunController& sun);
/// Turns the sun back to `timeOfDay` (0..1), and takes the difference off SurvivedTime.
void RewindClock(SunController& sun, float timeOfDay);

/// Resets the stored waves, survived time and time of day to those of a new world. The sun follows
/// at the next RestoreClock.
void Reset();

}  // namespace Gameplay::SurvivalProgress
