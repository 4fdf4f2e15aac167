#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

namespace Dunmarl {

struct VoxelInfo;

/// The player's pets, as far as other features need them.
struct Pets : Common::Port<Pets> {
  virtual ~Pets() = default;
  /// Called when the player has dug out a cell. Returns true if a pet had found something there;
  /// the find then drops at `place`.
  virtual bool DigUp(const VoxelInfo&, engine::vec3 /*place*/) { return false; }
  /// Replaces the top screen with the one that asks "Who comes along?". Returns false and does
  /// nothing if there is no such choice, as in an edition without pets.
  virtual bool AskWhoComes() { return false; }
  /// Makes the pet that follows the player come along to the next world. Call it before leaving.
  virtual void ComeAlong() {}
};

}  // namespace Dunmarl
