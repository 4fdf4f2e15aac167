#pragma once

#include "engine/core/math.h"

/// Lets a pet lay eggs, with a cooldown in real time that also runs while the game is closed.
struct EggLayer {
  /// Drops an egg as a pickup, unless the cooldown is running or the game has no eggs.
  void TryToSpawnEgg(engine::vec3 feet);

  int lastEggTimeStamp = 0;  // when the last egg was laid, in seconds since 1970; 0 if never
};
