#pragma once

#include "common/core/port.h"
#include "engine/core/math.h"

namespace Dunmarl {

struct VoxelInfo;

/// The player's animals.
struct Pets : Common::Port<Pets> {
  virtual ~Pets() = default;
  /// The player dug in that cell. True if a pet wanted him to: what it found falls out there.
  virtual bool DigUp(const VoxelInfo&, engine::vec3 /*place*/) { return false; }
  /// In place of the screen on top, one asks the player who goes with him. False if none does.
  virtual bool AskWhoComes() { return false; }
  /// The player is about to leave for another world: the pet that follows him will be there, too.
  virtual void ComeAlong() {}
};

}  // namespace Dunmarl
