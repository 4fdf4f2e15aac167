#pragma once

#include "engine/animation/animator.h"
#include "screens/widgets/simple_repeat_button.h"

namespace GameUI {

/// A hold button that sets the bool "pressed" of the Animator on the same object.
class AnimatedRepeatButton : public SimpleRepeatButton {
 public:
  DESCRIBE(AnimatedRepeatButton, SimpleRepeatButton)

  void OnFrame() override {
    if (auto* animator = Owner().Get<engine::Animator>()) animator->SetBool("pressed", pressed());
  }
};

}  // namespace GameUI
