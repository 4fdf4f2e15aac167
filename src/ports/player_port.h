#pragma once

#include "common/core/port.h"
#include "engine/core/object.h"

namespace Dunmarl {

/// What the player does and sees.
struct PlayerPort : Common::Port<PlayerPort> {
  virtual ~PlayerPort() = default;
  /// The object whose forward direction is the player's view; none without a player.
  virtual engine::Object* Camera() { return nullptr; }
  /// The player's own body would be inside of a thing that is put there.
  virtual bool StandsIn(const engine::Bounds& /*space*/) { return false; }
  virtual void BlockPlaced() {}
};

}  // namespace Dunmarl
