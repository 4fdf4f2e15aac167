#pragma once

#include "engine/core/object.h"

/// A probe just behind the third-person camera. The camera doesn't zoom out while the probe touches
/// terrain, so it doesn't pump in and out along a rough wall.
class CameraNearbyGroundCheck : public engine::Component {
 public:
  float radius = 0.15f;  // the radius of the sphere that probes for terrain, in units
  DESCRIBE(CameraNearbyGroundCheck, engine::Component, radius)

  bool groundNearby() const;
};
