#pragma once

#include "engine/core/object.h"

namespace Gameplay {

/// On the player: who holds a torch sees by its light.
class HandheldLights : public engine::Component {
 public:
  engine::Ref<engine::Object> torch;  // its light
  DESCRIBE(HandheldLights, engine::Component, torch)
  REQUIRED(torch)
  OPERATIONS(HandheldLights, TorchOn)

  /// Switches it on, or off again.
  void TorchOn();

  void OnFrame() override;

 private:
  std::pair<int, bool> last_{-1, false};  // the block for which it was switched, and if in water
};

}  // namespace Gameplay
