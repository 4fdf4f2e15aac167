/*
 * Copies the colour of a category from ColorManager to the graphic, on creation and on each change
 * through SetCategory.
 */
#include "screens/widgets/color_controller.h"

#include "engine/canvas/widget.h"

REGISTER_COMPONENT(ColorController)

void ColorController::SetCategory(ColorManager::ColorCategory other) {
  category = other;
  UpdateColor();
}

void ColorController::UpdateColor() {
  auto* graphic = Owner().Get<engine::Graphic>();
  if (!graphic) return;
  // Saved because the assignment below overwrites it.
  float alpha = graphic->color.a;
  graphic->color = Common::Managers::Manager::Get<ColorManager>().GetColorForCategory(category);
  graphic->color.a = alpha;
}
