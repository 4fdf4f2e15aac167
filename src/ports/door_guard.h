#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

/// Lets a feature lock doors. Without one, every door opens.
struct DoorGuard : Common::Port<DoorGuard> {
  virtual ~DoorGuard() = default;
  /// Called each time the player tries to open or close the door at that position.
  virtual bool MayOpen(engine::vec3 /*door*/) { return true; }
};
