#pragma once

#include "engine/animation/animator.h"
#include "screens/widgets/simple_repeat_button.h"

namespace GameUI {

/// Tells the Animator beside it, as "pressed", whether it is held.
class AnimatedRepeatButton : public SimpleRepeatButton {
 public:
  DESCRIBE(AnimatedRepeatButton, SimpleRepeatButton)

  void OnFrame() override {
    if (auto* animator = Owner().Get<engine::Animator>()) animator->SetBool("pressed", pressed());
  }
};

}  // namespace GameUI
