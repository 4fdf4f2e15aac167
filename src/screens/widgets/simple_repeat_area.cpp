/*
 * Remembers the id of the finger that entered last, and once per GUI pass turns it into the
 * pressed state and the fade's target.
 */
#include "screens/widgets/simple_repeat_area.h"

#include "engine/input/input.h"

namespace GameUI {

REGISTER_COMPONENT(SimpleRepeatArea)

void SimpleRepeatArea::OnCreated() {
  image_ = Owner().GetInChildren<engine::Image>();
  fade_.Start(image_, baseColor);
}

void SimpleRepeatArea::OnDisabled() {
  pressed_ = false;
  fingerId_ = -1;
  fade_.To(baseColor);
}

void SimpleRepeatArea::OnPointerEnter(const engine::Pointer& finger) { fingerId_ = finger.finger; }
void SimpleRepeatArea::OnPointerExit(const engine::Pointer&) { fingerId_ = -1; }

void SimpleRepeatArea::OnGui() {
  const engine::Touch* touch = engine::Input::FindTouch(fingerId_);
  // Ends the press when the touch is over, even without an OnPointerExit.
  if (touch && touch->Over()) fingerId_ = -1;
  bool held = fingerId_ >= 0;
  // Restarts the fade only when the state changes.
  if (held != pressed_) fade_.To(held ? pressedColor : baseColor);
  pressed_ = held;
  fade_.Update(image_, fadeDuration);
}

}  // namespace GameUI
