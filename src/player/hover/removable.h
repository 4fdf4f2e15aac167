// Interfaces through which objects answer the dig and rotate buttons. They are looked up on the
// aimed collider's object and its parents.
#pragma once

#include "voxel/core/voxel_info.h"

/// A thing that isn't a block but can be dug or rotated, such as a creature or a vehicle.
struct Removable {
  virtual ~Removable() = default;
  /// Whether digging may remove this creature or object. `tamingAllowed` is true if the player can
  /// tame mobs on the current play screen.
  virtual bool CanBeDespawned(bool /*tamingAllowed*/) const { return true; }
  virtual void OnDig() = 0;
  virtual bool CanBeTurned() const { return false; }
  /// Rotates this creature or object by 90 degrees.
  virtual void OnTurn() {}
};

/// An object that was spawned by a block, and can keep the player from digging or rotating it.
struct BlockGuard {
  virtual ~BlockGuard() = default;
  virtual bool AllowsDigging(const Dunmarl::VoxelInfo& cell) const = 0;
  virtual bool AllowsRotating(const Dunmarl::VoxelInfo& cell) const = 0;
};
