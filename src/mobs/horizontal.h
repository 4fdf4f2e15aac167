#pragma once

#include "engine/core/math.h"

/// The vector with its height set to zero. The result is not normalised.
inline engine::vec3 Horizontal(engine::vec3 vector) { return {vector.x, 0, vector.z}; }
