#pragma once

#include "screens/widgets/color_manager.h"

/// Gives the picture of its object, or else its words, the colour of a category. Transparency
/// stays as it is.
class ColorController : public engine::Component {
 public:
  ColorManager::ColorCategory category = ColorManager::ColorCategory::MAIN_COLOR;
  DESCRIBE(ColorController, engine::Component, category)

  /// Call it when the category was changed.
  void UpdateColor();

  void OnCreated() override { UpdateColor(); }
};
