#pragma once

#include "player/movement/capsule_motor.h"

/// Freezes the player until the chunk at the player's feet has loaded.
class WaitForWorldLoad : public engine::Component {
 public:
  DESCRIBE(WaitForWorldLoad, engine::Component)
  void OnFrame() override;

  /// Whether the terrain around `place` is loaded and visible.
  static bool IsOverAt(engine::vec3 place);

 private:
  Common::Claim waits_;
};
