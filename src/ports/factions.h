#pragma once

#include "common/core/port.h"

/// The two sides of an army game. Without one there is nothing to join.
struct Factions : Common::Port<Factions> {
  enum class Side { East, West };
  virtual ~Factions() = default;
  /// The player of this world has joined one.
  virtual bool Joined() { return true; }
  virtual void SetFaction(Side) {}
};
