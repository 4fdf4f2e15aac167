#pragma once

#include "screens/widgets/analog_controller.h"
#include "screens/widgets/simple_repeat_button.h"

namespace Gameplay {

/// Reads the movement stick, and lets its knob follow the finger.
class UniversalAnalogInput {
 public:
  UniversalAnalogInput(GameUI::AnalogController& analog, GameUI::SimpleRepeatButton& analogStick)
      : analog_(analog), analogStick_(analogStick) {}

  /// Returns the stick's position, at most 1 long, and moves the knob. Call it once a frame.
  engine::vec2 CalculatePosition();
  /// Whether the squared length of the stick's position is below `deadZoneSize`. It polls the
  /// stick, and so also moves the knob.
  bool IsInDeadZone(float deadZoneSize);
  bool IsTouching() const { return touching_; }
  void Reset();

 private:
  engine::Ref<GameUI::AnalogController> analog_;
  engine::Ref<GameUI::SimpleRepeatButton> analogStick_;
  engine::vec2 analogPosition_{0};
  bool touching_ = false;
};

}  // namespace Gameplay
