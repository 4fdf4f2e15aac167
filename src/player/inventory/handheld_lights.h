#pragma once

#include "engine/core/object.h"

namespace Gameplay {

/// A component of the player that switches a light on while a torch is the held block.
class HandheldLights : public engine::Component {
 public:
  engine::Ref<engine::Object> torch;  // the object with the light
  DESCRIBE(HandheldLights, engine::Component, torch)
  REQUIRED(torch)
  OPERATIONS(HandheldLights, TorchOn)

  /// Toggles the light.
  void TorchOn();

  void OnFrame() override;

 private:
  /// The held block, and whether the player was under water, at the last switch.
  std::pair<int, bool> last_{-1, false};
};

}  // namespace Gameplay
