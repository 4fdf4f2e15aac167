// Lets the game tell the engine what its land hides.
#pragma once

#include "engine/core/math.h"

namespace engine {

/// Tells whether something opaque hides all of a box from an eye, in any direction that it looks.
/// Perspective cameras don't draw what is hidden. It is null until the game sets it.
inline bool (*isHidden)(vec3 eye, const Bounds& box) = nullptr;

}  // namespace engine
