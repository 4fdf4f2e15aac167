#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"
#include "screens/widgets/color_fade.h"
#include "screens/widgets/color_manager.h"

namespace GameUI {

/// A button that is held rather than clicked: its users poll pressed() every frame. With several
/// fingers on it, it stays pressed until the last one is lifted.
class SimpleRepeatButton : public engine::Component,
                           public engine::PointerDown,
                           public engine::PointerUp {
 public:
  /// If set, the colour of `colorCategory` replaces `baseColor`, and is multiplied by `tintColor`
  /// while pressed.
  bool useColorController = false;
  engine::Color tintColor{0.5f, 0.5f, 0.5f, 1};
  ColorManager::ColorCategory colorCategory = ColorManager::ColorCategory::MAIN_COLOR;
  engine::Color baseColor, pressedColor{0.5f, 0.5f, 0.5f, 1};
  float fadeDuration = 0.1f;  // real seconds of the button's colour fade; 0.1 at least
  DESCRIBE(SimpleRepeatButton, engine::Component, useColorController, tintColor, colorCategory,
           baseColor, pressedColor, fadeDuration)

  /// Callbacks for a finger that comes down or is lifted; they get its id.
  using OnFingerDown = std::function<void(int finger)>;
  OnFingerDown onFingerDown, onFingerUp;

  bool pressed() const { return !fingerIds_.empty(); }
  /// The id of the newest finger on the button, or -1.
  int fingerId() const { return fingerIds_.empty() ? -1 : fingerIds_.back(); }
  /// The ids of all fingers that hold the button, oldest first.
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
