#pragma once

#include "engine/input/input.h"
#include "screens/widgets/simple_repeat_button.h"

namespace Gameplay {

/// The state of one touch in this frame.
struct CurrentInputInfo {
  engine::Touch::Phase phase = engine::Touch::Phase::Canceled;
  engine::vec2 position{0};  // the touch's position, in screen pixels
  bool TouchDetected() const { return phase < engine::Touch::Phase::Ended; }
};

/// Lets code poll for taps on the play area, as the kitchen and the helicopter do.
struct PlayerInputInfo {
  /// The button that covers the play area. Set it before reading `inputInfo`.
  static inline engine::Ref<GameUI::SimpleRepeatButton> inputArea;
  /// Returns the newest touch on `inputArea`. Without one, the phase is Canceled.
  static CurrentInputInfo inputInfo();
};

}  // namespace Gameplay
