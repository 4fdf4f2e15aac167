#include "screens/widgets/color_controller.h"

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

REGISTER_COMPONENT(ColorController)

void ColorController::UpdateColor() {
  engine::Graphic* graphic = Owner().Get<engine::Image>();
  if (!graphic) graphic = Owner().Get<engine::Text>();
  if (!graphic) return;
  using Common::Managers::Manager;
  engine::Color wanted = Manager::Get<ColorManager>().GetColorForCategory(category);
  graphic->color = {wanted.r, wanted.g, wanted.b, graphic->color.a};
}
