#pragma once

#include <algorithm>

#include "common/core/conversions.h"

namespace Dunmarl {

/// A speed with inertia: grows while it is asked for, and runs out by itself. In steps, not
/// seconds.
struct SimpleVelocity {
  float acceleration = 0.01f, maxVelocity = 1;
  float drag = 0.6f;  // part that is lost in each step without a force
  float currentVelocity = 0;

  /// The new speed. A force below a half is none.
  float GetOutput(float force) {
    currentVelocity = std::clamp(currentVelocity + acceleration * force, -maxVelocity, maxVelocity);
    if (std::abs(force) <= 0.5f) currentVelocity -= currentVelocity * drag;
    return currentVelocity;
  }
  void Reset() { currentVelocity = 0; }
};

}  // namespace Dunmarl
