#pragma once

#include "engine/input/input.h"
#include "screens/widgets/simple_repeat_button.h"

namespace Gameplay {

/// A finger on the play area.
struct CurrentInputInfo {
  engine::Touch::Phase phase = engine::Touch::Phase::Canceled;
  engine::vec2 position{0};  // pixels
  bool TouchDetected() const { return phase < engine::Touch::Phase::Ended; }
};

/// For games that are played by tapping into the world.
struct PlayerInputInfo {
  /// Covers the play area; set by the screen that is played.
  static inline engine::Ref<GameUI::SimpleRepeatButton> inputArea;
  /// The newest finger on it; one that is canceled if there is none.
  static CurrentInputInfo inputInfo();
};

}  // namespace Gameplay
