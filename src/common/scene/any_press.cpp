#include "common/scene/any_press.h"

#include <algorithm>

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
  return AnyKey([](Key key) { return key < Key::LeftControl && Input::Pressed(key); }) ||
         Input::Pressed(MouseButton::Left) || Input::Pressed(MouseButton::Right) ||
         std::ranges::any_of(Input::Touches(), [](const engine::Touch& touch) {
           return touch.phase == engine::Touch::Phase::Began;
         });
}

bool Busy() {
  return AnyKey([](Key key) { return Input::Held(key); }) || Input::Held(MouseButton::Left) ||
         Input::Held(MouseButton::Right) || !Input::Touches().empty() ||
         Input::MouseMovement() != engine::vec2(0) || Input::Wheel() != engine::vec2(0);
}

}  // namespace AnyPress
