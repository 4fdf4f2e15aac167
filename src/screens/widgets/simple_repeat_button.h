#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "screens/widgets/color_fade.h"
#include "screens/widgets/color_manager.h"

namespace GameUI {

/// A button that is held rather than clicked: others ask each frame whether it is `pressed`.
class SimpleRepeatButton : public engine::Component,
                           public engine::PointerDown,
                           public engine::PointerUp {
 public:
  /// Takes the colour of `colorCategory` in place of `baseColor`, times `tintColor` while pressed.
  bool useColorController = false;
  engine::Color tintColor{0.5f, 0.5f, 0.5f, 1};
  ColorManager::ColorCategory colorCategory = ColorManager::ColorCategory::MAIN_COLOR;
  engine::Color baseColor, pressedColor{0.5f, 0.5f, 0.5f, 1};
  float fadeDuration = 0.1f;  // real seconds, 0.1 at least
  DESCRIBE(SimpleRepeatButton, engine::Component, useColorController, tintColor, colorCategory,
           baseColor, pressedColor, fadeDuration)

  /// Told which finger came down, and which was lifted.
  using OnFingerDown = std::function<void(int finger)>;
  OnFingerDown onFingerDown, onFingerUp;

  bool pressed() const { return pressed_; }
  /// Of the latest press, -1 for none.
  int fingerId() const { return fingerId_; }
  /// All that came down here and are still down, oldest first.
  const std::vector<int>& fingerIds() const { return fingerIds_; }

  void OnCreated() override;
  void OnDisabled() override;
  void OnGui() override;
  void OnPointerDown(const engine::Pointer& finger) override;
  void OnPointerUp(const engine::Pointer& finger) override;

 private:
  engine::Ref<engine::Image> image_;
  ColorFade fade_;
  bool pressed_ = false;
  int fingerId_ = -1;
  std::vector<int> fingerIds_;
};

}  // namespace GameUI
