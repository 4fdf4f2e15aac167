#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "screens/widgets/color_fade.h"
#include "screens/widgets/color_manager.h"

namespace GameUI {

/// A button that is held rather than clicked: others ask each frame whether it is `pressed`. With
/// several fingers on it, it is until the last one is lifted.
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

  bool pressed() const { return !fingerIds_.empty(); }
  /// The latest that is down, -1 for none.
  int fingerId() const { return fingerIds_.empty() ? -1 : fingerIds_.back(); }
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
  std::vector<int> fingerIds_;
};

}  // namespace GameUI
