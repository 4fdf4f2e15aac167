#pragma once

#include "engine/core/object.h"

namespace Gameplay {

/// A component of the player that switches a light on while the held block is a torch or another
/// block with a light. One that burns gives no light under water.
class HandheldLights : public engine::Component {
 public:
  engine::Ref<engine::Object> torch;  // the object with the light
  DESCRIBE(HandheldLights, engine::Component, torch)
  REQUIRED(torch)
  OPERATIONS(HandheldLights, TorchOn)

  /// Toggles the light: switches it off if it is on, and on if it is off.
  void TorchOn();

  void OnFrame() override;

 private:
  /// The id of the block held in the last frame, and whether that was a burning block, such as a
  /// torch, under water.
  std::pair<int, bool> last_{-1, false};
};

}  // namespace Gameplay
