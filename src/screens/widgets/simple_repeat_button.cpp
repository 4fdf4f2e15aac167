/*
 * Keeps a list of the fingers that are down, from which pressed() and fingerId() follow, and fades
 * the image as the first comes and the last goes.
 */
#include "screens/widgets/simple_repeat_button.h"

#include <algorithm>

namespace GameUI {

REGISTER_COMPONENT(SimpleRepeatButton)

void SimpleRepeatButton::OnCreated() {
  image_ = Owner().Get<engine::Image>();
  // Overwrites both colours: a green of 0.812 with a tint of 0.5 becomes 0.406 while pressed.
  if (useColorController) {
    baseColor = Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(colorCategory);
    pressedColor = baseColor * tintColor;
  }
  fade_.Start(image_, baseColor);
}

void SimpleRepeatButton::OnDisabled() {
  fingerIds_.clear();
  fade_.To(baseColor);
}

void SimpleRepeatButton::OnGui() { fade_.Update(image_, fadeDuration); }

void SimpleRepeatButton::OnPointerDown(const engine::Pointer& finger) {
  fingerIds_.push_back(finger.finger);
  fade_.To(pressedColor);
  if (onFingerDown) onFingerDown(finger.finger);
}

void SimpleRepeatButton::OnPointerUp(const engine::Pointer& finger) {
  std::erase(fingerIds_, finger.finger);
  // Must follow the erase, as pressed() tests the list.
  if (!pressed()) fade_.To(baseColor);
  if (onFingerUp) onFingerUp(finger.finger);
}

}  // namespace GameUI
