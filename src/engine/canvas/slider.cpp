#include "engine/canvas/slider.h"

#include "engine/canvas/stage.h"

namespace engine {

REGISTER_COMPONENT(Slider)
REGISTER_COMPONENT(Scrollbar)

namespace {
/// How far along an area a pixel is, 0..1.
float PartAt(const Area& area, vec2 pixel, int axis) {
  float length = area.Size()[axis];
  return length > 0 ? area.FromScreen(pixel)[axis] / length + area.pivot[axis] : 0;
}

/// Binds an area to a stretch of its parent.
void Span(Area& area, int axis, float from, float to) {
  area.anchor.min[axis] = from;
  area.anchor.max[axis] = to;
}
}  // namespace

float Slider::Part() const { return max > min ? Clamp01((value - min) / (max - min)) : 0; }

void Slider::Set(float wished) {
  if (step > 0) wished = std::nearbyint(wished / step) * step;
  wished = std::max(std::min(wished, max), min);
  if (wished == value) return;
  value = wished;
  changed(value);
}

void Slider::Join(Node& node) {
  Control::Join(node);
  if (fill) Span(*fill, vertical, 0, Part());
  if (handle) Span(*handle, vertical, Part(), Part());
}

void Slider::Follow(vec2 pixel) {
  if (!Usable()) return;
  // The parent of the handle may be shorter than the slider, so that the handle stays inside.
  Object* track = handle ? handle->Owner().Parent() : nullptr;
  Area* area = track ? track->Get<Area>() : nullptr;
  float part = PartAt(area ? *area : GetArea(), pixel, vertical);
  Set(min + (max - min) * Clamp01(part));
}

void Slider::OnPointerDown(const Pointer& finger) {
  Control::OnPointerDown(finger);
  Follow(finger.position);
}
void Slider::OnDrag(const Pointer& finger) { Follow(finger.position); }

void Scrollbar::Join(Node& node) {
  Control::Join(node);
  if (size >= 1) node.alpha = 0;  // there is nothing to scroll
  float length = Clamp01(size), from = (1 - length) * Clamp01(value);
  if (handle) Span(*handle, vertical, from, from + length);
}

void Scrollbar::OnPointerDown(const Pointer& finger) {
  Control::OnPointerDown(finger);
  float length = Clamp01(size), from = (1 - length) * Clamp01(value);
  grip_ = PartAt(GetArea(), finger.position, vertical) - from;
  if (grip_ >= 0 && grip_ <= length) return;
  grip_ = length / 2;  // beside the handle: it comes to the finger
  OnDrag(finger);
}

void Scrollbar::OnDrag(const Pointer& finger) {
  if (!Usable() || size >= 1) return;
  float from = PartAt(GetArea(), finger.position, vertical) - grip_;
  value = Clamp01(from / (1 - Clamp01(size)));
  changed(value);
}

}  // namespace engine
