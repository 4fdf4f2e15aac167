#include "screens/widgets/keyboard_key_fake_input.h"

#include "engine/canvas/pointer.h"
#include "engine/input/input.h"

REGISTER_COMPONENT(KeyboardKeyFakeInput)

namespace {
constexpr int KeyFinger = 1000;  // no real finger has this id
}

bool KeyboardKeyFakeInput::Held() const {
  namespace Input = engine::Input;
  // A key that was already down before this widget appeared doesn't press it.
  if (mouseButton < 0) return last_ ? Input::Held(key) : Input::Pressed(key);
  auto button = static_cast<engine::MouseButton>(mouseButton);
  return Input::MouseCaptured() && (last_ ? Input::Held(button) : Input::Pressed(button));
}

void KeyboardKeyFakeInput::OnFrame() {
  using namespace engine;
  bool held = Held(), before = std::exchange(last_, held);
  Pointer finger;
  finger.finger = KeyFinger;
  finger.position = vec2(Owner().Position());
  if (held && !before) Pointers::Send(Owner(), &PointerDown::OnPointerDown, finger);
  if (held && !before && atOnce) Pointers::Send(Owner(), &Submit::OnSubmit);
  if (held || !before) return;
  Pointers::Send(Owner(), &PointerUp::OnPointerUp, finger);
  // The widget isn't clicked if the key was interrupted by a text field or by another window.
  if (!atOnce && !Loop::Paused() && !Input::IsTyping()) Pointers::Send(Owner(), &Submit::OnSubmit);
}
