#pragma once

#include "engine/canvas/image.h"

namespace GameUI {

/// The graphic of the touch stick, whose knob follows the finger.
class AnalogController : public engine::Component {
 public:
  /// How many pixels off centre the touch stick must be pushed to light the arrow for that
  /// direction.
  static constexpr float INDICATOR_TRESHOLD = 10;
  static constexpr float FINGER_TO_GAUGE_DIVIDER = 1.2f;
  static constexpr float MAX_GAUGE_ANCHOR_OFFSET = 0.4f;

  engine::Ref<engine::Area> gaugeTransform;  // the touch stick's knob, which follows the finger
  bool useIndicators = false;
  engine::Ref<engine::Image> leftIndicator, rightIndicator, upIndicator, downIndicator;
  float indicatorPressedAlpha = 0.8f, indicatorReleasedAlpha = 0.4f;
  DESCRIBE(AnalogController, engine::Component, gaugeTransform, useIndicators, leftIndicator,
           rightIndicator, upIndicator, downIndicator, indicatorPressedAlpha,
           indicatorReleasedAlpha)
  REQUIRED(gaugeTransform)

  /// Moves the knob for a finger that is `offset` pixels from the stick's centre.
  void SetFingerOffset(engine::vec2 offset);
  void SetGaugeCenterPositon() { SetFingerOffset({0, 0}); }
  /// The knob's offset from the centre, -0.4..0.4 of the stick's size.
  engine::vec2 gaugeOffset() const;

  /// Recomputes center(). Call it after the stick has moved on the screen.
  void UpdateAnalogControllerPosition();
  engine::vec2 center() const { return center_; }  // the stick's centre, in screen pixels

  void OnCreated() override;

 private:
  engine::vec2 center_{0};
};

}  // namespace GameUI
