/*
 * Polls the stick's button and turns its touch into a position. The frame of the press only places
 * the stick and yields zero. Later frames follow the finger, or keep the last position if its
 * touch isn't found.
 */
#include "player/input/universal_analog_input.h"

#include "engine/input/input.h"

namespace Gameplay {

using engine::vec2;

vec2 UniversalAnalogInput::CalculatePosition() {
  if (!analog_ || !analogStick_ || !analogStick_->pressed()) {
    if (touching_ && analog_) analog_->SetGaugeCenterPositon();
    Reset();
  } else if (!touching_) {
    analog_->UpdateAnalogControllerPosition();
    touching_ = true;
  } else if (const engine::Touch* touch = engine::Input::FindTouch(analogStick_->fingerId())) {
    analog_->SetFingerOffset(touch->position - analog_->center());
    analogPosition_ = analog_->gaugeOffset() / GameUI::AnalogController::MAX_GAUGE_ANCHOR_OFFSET;
  }
  return analogPosition_;
}

bool UniversalAnalogInput::IsInDeadZone(float deadZoneSize) {
  vec2 position = CalculatePosition();
  // Both sides are squares: a `deadZoneSize` of 0.04 ends the dead zone at a length of 0.2.
  return glm::dot(position, position) < deadZoneSize;
}

void UniversalAnalogInput::Reset() {
  touching_ = false;
  analogPosition_ = vec2(0);
}

}  // namespace Gameplay
