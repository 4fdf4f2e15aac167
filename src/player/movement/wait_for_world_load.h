#pragma once

#include "engine/bodies/capsule_mover.h"

/// Holds the player where the world isn't there yet: the capsule is switched off until the chunk at
/// its feet has its blocks.
class WaitForWorldLoad : public engine::Component {
 public:
  DESCRIBE(WaitForWorldLoad, engine::Component)
  void OnFrame() override;

 private:
  bool waits_ = false;
};
