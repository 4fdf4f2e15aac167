#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

/// Whoever keeps doors locked.
struct DoorGuard : Common::Port<DoorGuard> {
  virtual ~DoorGuard() = default;
  /// Asked each time that the player wants to open or close the door at a place.
  virtual bool MayOpen(engine::vec3 /*door*/) { return true; }
};
