#pragma once

#include "common/core/port.h"
#include "engine/core/object.h"

namespace Dunmarl {

/// The player, as far as the voxel world and the world storage need to know.
struct PlayerPort : Common::Port<PlayerPort> {
  virtual ~PlayerPort() = default;
  /// Returns the player's object, or null while there is no player.
  virtual const engine::Object* Body() { return nullptr; }
  /// Returns the object that has the position and direction of the player's eyes, or null.
  virtual const engine::Object* Eyes() { return nullptr; }
  /// True if the player's body overlaps the box `space`, so that no block may be placed there.
  virtual bool StandsIn(const engine::Bounds& /*space*/) { return false; }
  virtual void BlockPlaced() {}
  /// Called when the loaded world is reset. Removes the player, and with `forget` also the saved
  /// position in that world.
  virtual void OnWorldReset(bool /*forget*/) {}
};

}  // namespace Dunmarl
