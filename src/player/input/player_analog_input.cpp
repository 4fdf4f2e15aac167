/*
 * Turns the view at a speed set by the finger's distance from the stick's centre. The first frame
 * of a touch claims `resting` on the look controller, and Release gives it back once the touch,
 * the stick or this component drops out.
 */
#include "player/input/player_analog_input.h"

#include "engine/core/clock.h"
#include "engine/graphics/window.h"
#include "engine/input/input.h"

namespace Gameplay {

REGISTER_COMPONENT(PlayerAnalogInput)

using engine::vec2;

void PlayerAnalogInput::OnCreated() {
  lookController_ = Owner().GetInChildren<GameUI::MouseLookController>();
}

void PlayerAnalogInput::SetAnalog(GameUI::AnalogController& controller,
                                  GameUI::SimpleRepeatButton& stick) {
  // Must run before the new stick is stored, so that the old one's gauge is centred.
  Release();
  analog_ = controller;
  analogStick_ = stick;
}

void PlayerAnalogInput::OnFrame() {
  const engine::Touch* touch =
      isActive && analogStick_ ? engine::Input::FindTouch(analogStick_->fingerId()) : nullptr;
  if (!touch || !analog_ || !lookController_) return Release();
  if (!std::exchange(touching_, true)) {
    analog_->UpdateAnalogControllerPosition();
    look_ = Common::Claim(lookController_->resting);
  }
  vec2 offset = touch->position - analog_->center();
  analog_->SetFingerOffset(offset);
  // A finger a tenth of the screen width off centre turns the view by 900 * 0.1 = 90 degrees a
  // second.
  vec2 screens = offset / vec2(engine::Window::Width(), engine::Window::Height());
  lookController_->Turn(screens * vec2(rotationSpeedX, rotationSpeedY) * engine::Clock::Delta());
}

void PlayerAnalogInput::Release() {
  if (!std::exchange(touching_, false)) return;
  if (analog_) analog_->SetGaugeCenterPositon();
  look_.Release();
}

}  // namespace Gameplay
