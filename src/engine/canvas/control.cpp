#include "engine/canvas/control.h"

#include "engine/canvas/stage.h"
#include "engine/core/clock.h"

namespace engine {

namespace {
constexpr float FadeSeconds = 0.1f;

float Towards(float from, float to, float step) {
  return to > from ? std::min(from + step, to) : std::max(from - step, to);
}
}  // namespace

void Control::Join(Node& node) {
  groupUsable_ = node.interactable;
  double now = Clock::UnscaledTime();
  // The first look is no change.
  float step = shownAt_ < 0 ? 1 : static_cast<float>(now - shownAt_) / FadeSeconds;
  shownAt_ = now;
  if (transition == Transition::None) return;

  bool down = held_ && Usable();
  Object* under = Pointers::Hovered();
  const Color& goal = !Usable()                           ? disabledColor
                      : down                              ? pressedColor
                      : under && under->IsInside(Owner()) ? hoveredColor
                                                          : normalColor;
  shade_ = {Towards(shade_.r, goal.r, step), Towards(shade_.g, goal.g, step),
            Towards(shade_.b, goal.b, step), Towards(shade_.a, goal.a, step)};
  if (Graphic* shown = picture ? picture.Get() : Owner().Get<Graphic>())
    shown->shade = {shade_.r, shade_.g, shade_.b, 1};
  node.alpha *= shade_.a;  // also of the words on it
  pressed_ = Towards(pressed_, down ? 1 : 0, step);
  node.squeeze = 1 - Squeeze() * pressed_ * (2 - pressed_);
}

}  // namespace engine
