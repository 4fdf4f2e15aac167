#pragma once

#include "player/movement/capsule_motor.h"

/// Holds the player where the world isn't there yet: until the chunk at its feet has its blocks.
class WaitForWorldLoad : public engine::Component {
 public:
  DESCRIBE(WaitForWorldLoad, engine::Component)
  void OnFrame() override;

  /// The land around a place is there to be seen.
  static bool IsOverAt(engine::vec3 place);

 private:
  Common::Claim waits_;
};
