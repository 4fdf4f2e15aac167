#include "common/scene/any_press.h"

#include <algorithm>

#include "engine/input/input.h"

namespace AnyPress {

using engine::Key, engine::MouseButton;
namespace Input = engine::Input;

namespace {
template <class KeyIs, class ButtonIs>
bool Any(const KeyIs& keyIs, const ButtonIs& buttonIs) {
  return std::ranges::any_of(
             engine::NamedValues(Key()),
             [&](const auto& key) { return key.value < Key::LeftControl && keyIs(key.value); }) ||
         buttonIs(MouseButton::Left) || buttonIs(MouseButton::Right);
}
}  // namespace

bool Now() {
  return Any([](Key key) { return Input::Pressed(key); },
             [](MouseButton button) { return Input::Pressed(button); }) ||
         std::ranges::any_of(Input::Touches(), [](const engine::Touch& touch) {
           return touch.phase == engine::Touch::Phase::Began;
         });
}

bool Busy() {
  return Any([](Key key) { return Input::Held(key); },
             [](MouseButton button) { return Input::Held(button); }) ||
         !Input::Touches().empty() || Input::MouseMovement() != engine::vec2(0);
}

}  // namespace AnyPress
