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
  /// Replaces the top screen with the one that asks "Who comes along?". Returns false if this
  /// edition has no such screen.
  virtual bool AskWhoComes() { return false; }
  /// Called before the player leaves for another world, so that the following pet comes along.
  virtual void ComeAlong() {}
};

}  // namespace Dunmarl
