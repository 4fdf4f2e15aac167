/*
 * One flag, shared by all groups, records whether a finger or the mouse and keyboard were used
 * last. Each group compares its `hands` with that flag in OnGui and shows or hides itself through
 * its alpha.
 */
#include "screens/play/controls_for.h"

#include "engine/core/loop.h"
#include "engine/input/input.h"

REGISTER_COMPONENT(ControlsFor)

namespace {
namespace Input = engine::Input;

bool touched = false;

bool FingerIsDown() {
  for (const engine::Touch& touch : Input::Touches())
    if (touch.finger > 0) return true;  // finger 0 is the mouse
  return false;
}
bool MouseOrKeysMove() {
  return Input::MouseMovement() != engine::vec2(0) || Input::Pressed(engine::MouseButton::Left) ||
         Input::Pressed(engine::MouseButton::Right) || Input::Horizontal() != 0 ||
         Input::Vertical() != 0;
}

// The finger is tested first, so it wins over mouse movement in the same frame.
const engine::LoopStep follow(engine::Phase::Pointer, [] {
  if (FingerIsDown())
    touched = true;
  else if (touched && MouseOrKeysMove())
    touched = false;
});
const engine::LoopStep reset(engine::Phase::Reset, [] { touched = false; });
}  // namespace

ControlsFor::Hands ControlsFor::InUse() { return touched ? Hands::Touch : Hands::Desktop; }

void ControlsFor::OnGui() {
  // An invisible group must not take touches either.
  touchable = hands == InUse();
  alpha = touchable ? 1 : 0;
}
