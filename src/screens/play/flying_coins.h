#pragma once

#include "engine/core/math.h"

namespace FlyingCoins {
/// Animates a few coins from `from` (screen pixels) to the coin counter. It is only an effect, and
/// adds no coins.
void Fly(engine::vec3 from, int amount);
}  // namespace FlyingCoins
