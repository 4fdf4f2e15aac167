#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "screens/widgets/color_fade.h"

namespace GameUI {

/// A touch pad that is pressed while a finger is over it, so that a finger can slide from one pad
/// to the next.
class SimpleRepeatArea : public engine::Component,
                         public engine::PointerEnter,
                         public engine::PointerExit {
 public:
  engine::Color baseColor, pressedColor{0.5f, 0.5f, 0.5f, 1};
  float fadeDuration = 0.1f;  // real seconds of the fade to `pressedColor`; 0.1 at least
  DESCRIBE(SimpleRepeatArea, engine::Component, baseColor, pressedColor, fadeDuration)

  bool pressed() const { return pressed_; }
  int fingerId() const { return fingerId_; }  // the id of the finger over the pad, or -1

  void OnCreated() override;
  void OnDisabled() override;
  void OnGui() override;
  void OnPointerEnter(const engine::Pointer& finger) override;
  void OnPointerExit(const engine::Pointer& finger) override;

 private:
  engine::Ref<engine::Image> image_;
  ColorFade fade_;
  bool pressed_ = false;
  int fingerId_ = -1;
};

}  // namespace GameUI
