#include "engine/canvas/control.h"

#include "engine/canvas/stage.h"
#include "engine/core/clock.h"

namespace engine {

namespace {
constexpr float FadeSeconds = 0.1f;

float MoveTowards(float from, float to, float step) {
  return to > from ? std::min(from + step, to) : std::max(from - step, to);
}
}  // namespace

void Control::Join(Node& node) {
  groupUsable_ = node.interactable;
  double now = Clock::UnscaledTime();
  // How far the colours may change in this frame, where 1 is a complete change. The first time,
  // they are set at once.
  float step = shownAt_ < 0 ? 1 : static_cast<float>(now - shownAt_) / FadeSeconds;
  shownAt_ = now;
  if (transition == Transition::None) return;

  bool down = held_ && Usable();
  Object* under = Pointers::Hovered();
  const Color& target = !Usable()                           ? disabledColor
                        : down                              ? pressedColor
                        : under && under->IsInside(Owner()) ? hoveredColor
                                                            : normalColor;
  shade_ = {MoveTowards(shade_.r, target.r, step), MoveTowards(shade_.g, target.g, step),
            MoveTowards(shade_.b, target.b, step), MoveTowards(shade_.a, target.a, step)};
  if (Graphic* shown = picture ? picture.Get() : Owner().Get<Graphic>())
    shown->shade = {shade_.r, shade_.g, shade_.b, 1};
  node.alpha *= shade_.a;  // makes the label on the control transparent, too
  pressed_ = MoveTowards(pressed_, down ? 1 : 0, step);
  node.squeeze = 1 - PressShrink() * pressed_ * (2 - pressed_);
}

}  // namespace engine
