#pragma once

#include <algorithm>

#include "common/core/conversions.h"

namespace Dunmarl {

/// A speed with inertia, used for swimming. It grows under input and decays without. Its rates are
/// per call, not per second.
struct SimpleVelocity {
  float acceleration = 0.01f, maxVelocity = 1;
  float drag = 0.6f;  // the fraction of the speed that each GetOutput call without input takes away
  float currentVelocity = 0;

  /// Advances one step and returns the new speed. Drag applies while `force` is within ±0.5.
  float GetOutput(float force) {
    currentVelocity = std::clamp(currentVelocity + acceleration * force, -maxVelocity, maxVelocity);
    if (std::abs(force) <= 0.5f) currentVelocity -= currentVelocity * drag;
    return currentVelocity;
  }
  void Reset() { currentVelocity = 0; }
};

}  // namespace Dunmarl
