#include "engine/canvas/slider.h"

#include "engine/canvas/stage.h"

namespace engine {

REGISTER_COMPONENT(Slider)
REGISTER_COMPONENT(Scrollbar)

namespace {
/// The position of a pixel along an axis of the area, as a fraction of the area's length.
float FractionAt(const Area& area, vec2 pixel, int axis) {
  float length = area.Size()[axis];
  return length > 0 ? area.FromScreen(pixel)[axis] / length + area.pivot[axis] : 0;
}

/// Anchors an area to the range from..to (0..1) of its parent along an axis.
void Span(Area& area, int axis, float from, float to) {
  area.anchor.min[axis] = from;
  area.anchor.max[axis] = to;
}
}  // namespace

float Slider::Fraction() const { return max > min ? Clamp01((value - min) / (max - min)) : 0; }

void Slider::Set(float newValue) {
  if (step > 0) newValue = std::nearbyint(newValue / step) * step;
  newValue = std::max(std::min(newValue, max), min);
  if (newValue == value) return;
  value = newValue;
  changed(value);
}

void Slider::Join(Node& node) {
  Control::Join(node);
  if (fill) Span(*fill, vertical, 0, Fraction());
  if (handle) Span(*handle, vertical, Fraction(), Fraction());
}

void Slider::Follow(vec2 pixel) {
  if (!Usable()) return;
  // The handle moves within its parent, which may be shorter than the slider.
  Object* track = handle ? handle->Owner().Parent() : nullptr;
  Area* area = track ? track->Get<Area>() : nullptr;
  float fraction = FractionAt(area ? *area : GetArea(), pixel, vertical);
  Set(min + (max - min) * Clamp01(fraction));
}

void Slider::OnPointerDown(const Pointer& finger) {
  Control::OnPointerDown(finger);
  Follow(finger.position);
}
void Slider::OnDrag(const Pointer& finger) { Follow(finger.position); }

void Scrollbar::Join(Node& node) {
  Control::Join(node);
  if (size >= 1) node.alpha = 0;  // hides the scrollbar, because all of the content is visible
  float length = Clamp01(size), from = (1 - length) * Clamp01(value);
  if (handle) Span(*handle, vertical, from, from + length);
}

void Scrollbar::OnPointerDown(const Pointer& finger) {
  Control::OnPointerDown(finger);
  float length = Clamp01(size), from = (1 - length) * Clamp01(value);
  grip_ = FractionAt(GetArea(), finger.position, vertical) - from;
  if (grip_ >= 0 && grip_ <= length) return;
  // After a press beside the handle, the handle jumps to the finger, which then holds it in its
  // middle.
  grip_ = length / 2;
  OnDrag(finger);
}

void Scrollbar::OnDrag(const Pointer& finger) {
  if (!Usable() || size >= 1) return;
  float from = FractionAt(GetArea(), finger.position, vertical) - grip_;
  value = Clamp01(from / (1 - Clamp01(size)));
  changed(value);
}

}  // namespace engine
