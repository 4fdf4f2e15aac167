#pragma once

#include "screens/widgets/color_manager.h"

/// Gives the picture or text beside it the colour of a category. How transparent it is stays.
class ColorController : public engine::Component {
 public:
  ColorManager::ColorCategory category = ColorManager::ColorCategory::MAIN_COLOR;
  DESCRIBE(ColorController, engine::Component, category)

  void SetCategory(ColorManager::ColorCategory other);
  /// Call after changing the category by hand.
  void UpdateColor();
  void OnCreated() override { UpdateColor(); }
};
