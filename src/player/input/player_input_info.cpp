/*
 * Looks up the touch that holds the input area's button, afresh on each call.
 */
#include "player/input/player_input_info.h"

namespace Gameplay {

CurrentInputInfo PlayerInputInfo::inputInfo() {
  const engine::Touch* touch =
      inputArea ? engine::Input::FindTouch(inputArea->fingerId()) : nullptr;
  return touch ? CurrentInputInfo{touch->phase, touch->position} : CurrentInputInfo();
}

}  // namespace Gameplay
