#include "engine/canvas/button.h"
#include "engine/core/clock.h"

/// A button that is clicked as soon as it is pressed, and then at an interval while a finger, or
/// the key of a KeyboardKeyFakeInput, holds it.
class RepeatingButton : public engine::Button {
 public:
  float seconds = 0.22f;  // the interval, in game time
  DESCRIBE(RepeatingButton, engine::Button, seconds)

  void OnPointerDown(const engine::Pointer& finger) override {
    Button::OnPointerDown(finger);
    ClickAndWait(2 * seconds);  // so that a slow tap clicks only once
  }
  void OnFrame() override {
    if (Held() && engine::Clock::Time() >= nextClick_) ClickAndWait(seconds);
  }
  // The press has clicked the button already.
  void OnPointerClick(const engine::Pointer&) override {}
  void OnSubmit() override {}

 private:
  void ClickAndWait(float pause) {
    nextClick_ = engine::Clock::Time() + pause;
    if (Usable() && !engine::Pointers::Ignoring()) Click();
  }
  double nextClick_ = 0;  // game time
};
REGISTER_COMPONENT(RepeatingButton)
