#include "screens/widgets/keyboard_key_fake_input.h"

#include "engine/canvas/pointer.h"
#include "engine/core/clock.h"
#include "engine/input/input.h"

REGISTER_COMPONENT(KeyboardKeyFakeInput)

namespace {
constexpr int KeyFinger = 1000;  // no real one has that number
}

bool KeyboardKeyFakeInput::Held() const {
  if (mouseButton < 0) return engine::Input::Held(key);
  return engine::Input::MouseCaught() &&
         engine::Input::Held(static_cast<engine::MouseButton>(mouseButton));
}

void KeyboardKeyFakeInput::OnFrame() {
  using namespace engine;
  bool held = Held(), before = std::exchange(last_, held);
  Pointer finger;
  finger.finger = KeyFinger;
  finger.position = vec2(Owner().Position());
  if (held && !before) Pointers::Tell(Owner(), &PointerDown::OnPointerDown, finger);
  if (held && repeatSeconds > 0 && (!before || Clock::Time() >= nextClick_)) {
    nextClick_ = Clock::Time() + repeatSeconds;
    Pointers::Tell(Owner(), &Submit::OnSubmit);
  }
  if (held || !before) return;
  Pointers::Tell(Owner(), &PointerUp::OnPointerUp, finger);
  if (repeatSeconds <= 0) Pointers::Tell(Owner(), &Submit::OnSubmit);
}
