#pragma once

#include "engine/core/math.h"

namespace FlyingCoins {
/// Lets a handful of coins fly from there to where the player's coins are counted, which is only a
/// picture of what he got. `from` is in pixels of the screen.
void Fly(engine::vec3 from, int amount);
}  // namespace FlyingCoins
