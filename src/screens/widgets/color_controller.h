#pragma once

#include "screens/widgets/color_manager.h"

/// Gives the Image or Text on the same object the colour of a category, keeping its alpha.
class ColorController : public engine::Component {
 public:
  ColorManager::ColorCategory category = ColorManager::ColorCategory::MAIN_COLOR;
  DESCRIBE(ColorController, engine::Component, category)

  void SetCategory(ColorManager::ColorCategory other);
  /// Applies the colour of `category`. Call it after writing that field directly.
  void UpdateColor();
  void OnCreated() override { UpdateColor(); }
};
