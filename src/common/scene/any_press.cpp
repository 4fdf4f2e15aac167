/*
 * Polls the engine's input state afresh on each call and keeps nothing between calls. Pause shares
 * its pointer test with Busy, so the keyboard can't prolong the wait.
 */
#include "common/scene/any_press.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/input/input.h"

namespace AnyPress {

using engine::Key, engine::MouseButton;
namespace Input = engine::Input;

namespace {
template <class Asked>
bool AnyKey(const Asked& asked) {
  return std::ranges::any_of(engine::NamedValues(Key()),
                             [&](const auto& key) { return asked(key.value); });
}
}  // namespace

bool Now() {
  // Keys numbered from LeftControl on are skipped, so the order of the enumerators matters here.
  return AnyKey([](Key key) { return key < Key::LeftControl && Input::Pressed(key); }) ||
         Input::Pressed(MouseButton::Left) || Input::Pressed(MouseButton::Right) ||
         std::ranges::any_of(Input::Touches(), [](const engine::Touch& touch) {
           return touch.phase == engine::Touch::Phase::Began;
         });
}

static bool PointerHeld() {
  return Input::Held(MouseButton::Left) || Input::Held(MouseButton::Right) ||
         !Input::Touches().empty();
}

bool Busy() {
  return AnyKey([](Key key) { return Input::Held(key); }) || PointerHeld() ||
         Input::MouseMovement() != engine::vec2(0) || Input::Wheel() != engine::vec2(0);
}

engine::Routine Pause(double atMost) {
  constexpr double Moment = 0.5;
  using engine::Clock::SinceStart;
  const double end = SinceStart() + atMost;
  // Each frame with a held pointer moves lastPress forward. With `atMost` 2, a release after 0.3
  // seconds ends the wait at about 0.8, and a pointer held throughout ends it at 2.
  for (double lastPress = SinceStart(); SinceStart() < std::min(lastPress + Moment, end);
       co_await engine::NextFrame())
    if (PointerHeld()) lastPress = SinceStart();
}

}  // namespace AnyPress
