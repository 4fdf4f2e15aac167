/*
 * Scrolls a content area inside a clipping view, with offset_ as the shared state. Drags and the
 * wheel change the offset as they arrive, OnLateFrame lets it glide and spring back, and Arrange
 * turns it into the content's place at the next layout. Arrange also works out range_, which the
 * other methods use as the limit. Join runs before Arrange, so the scrollbars show the range of
 * the layout before.
 */
#include "engine/canvas/scroll_view.h"

#include "engine/canvas/stage.h"
#include "engine/core/clock.h"

namespace engine {

REGISTER_COMPONENT(ScrollView)

vec2 ScrollView::Position() const {
  if (jumps_) return jumpTarget_;
  // The small divisor avoids dividing by zero when the content fits. The y axis is flipped: with a
  // range of 400, an offset of 100 from the top gives 0.75.
  vec2 fractions = offset_ / glm::max(range_, vec2(1e-3f));
  return {Clamp01(fractions.x), 1 - Clamp01(fractions.y)};
}

void ScrollView::SetPosition(vec2 position) {
  jumpTarget_ = glm::clamp(position, vec2(0), vec2(1));
  jumps_ = true;
  speed_ = vec2(0);
}

void ScrollView::Join(Node& node) {
  Layout::Join(node);
  node.clips = node.touchable = true;
  for (int axis : {0, 1}) {
    Scrollbar* bar = axis == 0 ? horizontalBar : verticalBar;
    if (!bar) continue;
    vec2 position = Position();
    if (bar->Held()) {
      position[axis] = bar->value;
      SetPosition(position);
    } else {
      bar->value = position[axis];
    }
    float whole = range_[axis] + GetArea().Size()[axis];
    // With a range of 300 and a view of 100, the handle gets a quarter of the bar.
    bar->size = whole > 0 ? 1 - range_[axis] / whole : 1;
  }
}

void ScrollView::Arrange(Node& node, int axis) {
  auto& nodes = Stage::Nodes();
  for (int i = node.firstChild; i >= 0; i = nodes[i].next) {
    Node& child = nodes[i];
    Stage::PlaceByAnchors(child, axis);
    if (child.area != content) continue;
    if (caught_ || GlidesFast()) {  // the whole content lets touches through to this view
      child.open = false;
      // A node's whole subtree follows it in the list, so the descendants end at the first node
      // whose parent comes before the content.
      for (int k = i + 1; k < std::ssize(nodes) && nodes[k].parent >= i; ++k) nodes[k].open = false;
    }
    if (!Scrolls(axis)) continue;
    float preferred = Stage::RequestedSize(child, axis).preferred;
    if (preferred > 0) child.size[axis] = preferred;
    range_[axis] = std::max(child.size[axis] - node.size[axis], 0.0f);
    if (jumps_) offset_[axis] = range_[axis] * (axis == 0 ? jumpTarget_.x : 1 - jumpTarget_.y);
    // At offset 0 the upper edges meet: a view of 100 and content of 400 give -300.
    child.low[axis] = axis == 0 ? -offset_.x : node.size.y - child.size.y + offset_.y;
  }
  // The jump is kept through the x pass, because y still needs it.
  if (axis == 1) jumps_ = false;
}

float ScrollView::Overscroll(int axis) const {
  return offset_[axis] - std::clamp(offset_[axis], 0.0f, range_[axis]);
}

void ScrollView::Glide(int axis, float seconds) {
  if (held_) {
    // A running average, so that the speed on release doesn't depend on the last frame alone.
    if (seconds > 0) speed_[axis] += (dragged_[axis] / seconds - speed_[axis]) * 0.4f;
    return;
  }
  if (!inertia) speed_[axis] = 0;
  offset_[axis] += speed_[axis] * seconds;
  float overscroll = Overscroll(axis);
  speed_[axis] *= std::exp(-seconds * (overscroll == 0 ? 2.0f : 20.0f));
  if (std::abs(speed_[axis]) < 5) speed_[axis] = 0;
  if (overscroll == 0) return;
  // About half of the overscroll is left after 0.05 seconds, and a rest below 0.25 units snaps to
  // 0.
  float left = elastic ? overscroll * std::exp(-seconds * 14) : 0;
  offset_[axis] += (std::abs(left) < 0.25f ? 0 : left) - overscroll;
}

bool ScrollView::GlidesFast() const {
  // Canvas units a second. Something that moves more slowly can still be aimed at.
  constexpr float Fast = 200;
  return !held_ && glm::length(speed_) > Fast;
}

void ScrollView::OnPointerEnter(const Pointer&) {
  if (held_) return;
  // Has to be read before the speed is cleared.
  caught_ = GlidesFast();
  speed_ = vec2(0);
}

void ScrollView::OnLateFrame() {
  for (int axis : {0, 1})
    if (Scrolls(axis)) Glide(axis, Clock::UnscaledDelta());
  dragged_ = vec2(0);
}

void ScrollView::OnBeginDrag(const Pointer&) {
  held_ = true;
  speed_ = vec2(0);
}

void ScrollView::OnDrag(const Pointer& finger) {
  Area& area = GetArea();
  vec2 movement =
      area.FromScreen(finger.position) - area.FromScreen(finger.position - finger.movement);
  for (int axis : {0, 1}) {
    if (!Scrolls(axis)) continue;
    float step = axis == 0 ? -movement.x : movement.y;
    // Content that is dragged beyond its end follows the finger only 40% of the way.
    if (Overscroll(axis) * step > 0) step *= 0.4f;
    offset_[axis] += step;
    if (!elastic) offset_[axis] -= Overscroll(axis);
    dragged_[axis] += step;
  }
}

void ScrollView::OnEndDrag(const Pointer&) { held_ = false; }

void ScrollView::OnScroll(const Pointer& mouse) {
  int axis = vertical ? 1 : 0;
  speed_ = vec2(0);
  offset_[axis] -= mouse.wheel.y * wheelStep;
  // The wheel stops at the ends, even if the view is elastic.
  offset_[axis] -= Overscroll(axis);
  if (horizontal) {
    offset_.x += mouse.wheel.x * wheelStep;
    offset_.x -= Overscroll(0);
  }
}

}  // namespace engine
