#pragma once

#include "common/core/port.h"
#include "engine/core/object.h"

namespace Dunmarl {

/// What the player does and sees.
struct PlayerPort : Common::Port<PlayerPort> {
  virtual ~PlayerPort() = default;
  // None without a player
  virtual const engine::Object* Body() { return nullptr; }
  /// Where he looks from, and to.
  virtual const engine::Object* Eyes() { return nullptr; }
  /// The player's own body would be inside of a thing that is put there.
  virtual bool StandsIn(const engine::Bounds& /*space*/) { return false; }
  virtual void BlockPlaced() {}
  /// The loaded world begins anew: he goes, and his place in it is forgotten if `forget`.
  virtual void OnWorldReset(bool /*forget*/) {}
};

}  // namespace Dunmarl
