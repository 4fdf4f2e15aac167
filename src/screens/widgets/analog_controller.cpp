/*
 * Turns the finger's offset in pixels into an anchor relative to the stick's size. The anchor
 * itself stores the knob's position, and gaugeOffset reads it back from there.
 */
#include "screens/widgets/analog_controller.h"

#include "engine/canvas/canvas.h"

namespace GameUI {

REGISTER_COMPONENT(AnalogController)

using engine::vec2;

void AnalogController::OnCreated() { SetGaugeCenterPositon(); }

vec2 AnalogController::gaugeOffset() const { return gaugeTransform->anchor.min - vec2(0.5f); }

// center() stays at 0, 0 until this is first called.
void AnalogController::UpdateAnalogControllerPosition() {
  engine::Rect rect = Owner().GetOrAdd<engine::Area>().OnScreen();
  center_ = rect.Center();
}

void AnalogController::SetFingerOffset(vec2 offset) {
  auto* canvas = Owner().GetInParents<engine::Canvas>();
  vec2 pixels = Owner().GetOrAdd<engine::Area>().Size() * (canvas ? canvas->Scale() : 1.0f);
  // On a stick 200 pixels wide, a finger 60 pixels to the right gives 60 / 200 / 1.2 = 0.25, so
  // the anchor is 0.75. A stick without a size would cause a division by zero.
  vec2 knob = glm::all(glm::greaterThan(pixels, vec2(0)))
                  ? offset / pixels / FINGER_TO_GAUGE_DIVIDER
                  : vec2(0);
  float length = glm::length(knob);
  // Shortens the whole vector rather than each axis, which keeps the direction.
  if (length > MAX_GAUGE_ANCHOR_OFFSET) knob *= MAX_GAUGE_ANCHOR_OFFSET / length;
  gaugeTransform->anchor = vec2(0.5f) + knob;
  if (!useIndicators) return;
  auto light = [&](engine::Image* image, bool on) {
    if (image) image->color.a = on ? indicatorPressedAlpha : indicatorReleasedAlpha;
  };
  // Compares the finger's pixels, not the limited knob, so a diagonal push can light two arrows.
  light(leftIndicator, offset.x < -INDICATOR_TRESHOLD);
  light(rightIndicator, offset.x > INDICATOR_TRESHOLD);
  light(downIndicator, offset.y < -INDICATOR_TRESHOLD);
  light(upIndicator, offset.y > INDICATOR_TRESHOLD);
}

}  // namespace GameUI
