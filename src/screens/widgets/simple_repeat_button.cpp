#include "screens/widgets/simple_repeat_button.h"

#include <algorithm>

namespace GameUI {

REGISTER_COMPONENT(SimpleRepeatButton)

void SimpleRepeatButton::OnCreated() {
  image_ = Owner().Get<engine::Image>();
  if (useColorController) {
    baseColor = Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(colorCategory);
    pressedColor = baseColor * tintColor;
  }
  fade_.Start(image_, baseColor);
}

void SimpleRepeatButton::OnDisabled() {
  pressed_ = false;
  fingerId_ = -1;
  fingerIds_.clear();
  fade_.To(baseColor);
}

void SimpleRepeatButton::OnGui() { fade_.Update(image_, fadeDuration); }

void SimpleRepeatButton::OnPointerDown(const engine::Pointer& finger) {
  pressed_ = true;
  fingerId_ = finger.finger;
  fingerIds_.push_back(finger.finger);
  fade_.To(pressedColor);
  if (onFingerDown) onFingerDown(fingerId_);
}

void SimpleRepeatButton::OnPointerUp(const engine::Pointer& finger) {
  pressed_ = false;
  fade_.To(baseColor);
  if (onFingerUp) onFingerUp(fingerId_);
  fingerId_ = -1;
  std::erase(fingerIds_, finger.finger);
}

}  // namespace GameUI
