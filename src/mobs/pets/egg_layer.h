#pragma once

#include "engine/core/math.h"

/// Lets a pet lay eggs, with a cooldown that runs on the calendar.
struct EggLayer {
  /// Drops an egg as a pickup, unless the cooldown is running or the game has no eggs.
  void TryToSpawnEgg(engine::vec3 feet);

  int lastEggTimeStamp = 0;  // seconds since 1970
};
