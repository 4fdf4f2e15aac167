#pragma once

#include "player/movement/capsule_motor.h"

/// Freezes the player whenever the chunk below the player's feet isn't loaded.
class WaitForWorldLoad : public engine::Component {
 public:
  DESCRIBE(WaitForWorldLoad, engine::Component)
  void OnFrame() override;

  /// Whether the terrain at `position` has finished loading: its chunk is built, and no chunks are
  /// being spawned. Also true without a chunk manager.
  static bool IsOverAt(engine::vec3 position);

 private:
  Common::Claim waits_;
};
