#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

/// Lets a feature lock doors. Without one, every door opens.
struct DoorGuard : Common::Port<DoorGuard> {
  virtual ~DoorGuard() = default;
  /// Returns false if the door at that position is locked for the player. Asked at each try to open
  /// or close it.
  virtual bool MayOpen(engine::vec3 /*door*/) { return true; }
};
