/*
 * Adjusts other parts of the component's own object, the materials repeatedly and the scale once.
 */
#include "common/scene/renderer_settings.h"

namespace Common::Behaviours {

REGISTER_COMPONENT(ApplyMaterialsToRenderer)
REGISTER_COMPONENT(LensFlareBrightnessPerCameraAngle)

void ApplyMaterialsToRenderer::OnGui() {
  if (auto* renderer = Owner().Get<engine::Renderer>()) renderer->materials = materials;
}

void LensFlareBrightnessPerCameraAngle::OnCreated() {
  // Multiplies the existing scale; the default limits 0 and 3 give a factor of 1.5.
  Owner().SetLocalScale(Owner().LocalScale() * ((brightnessMin + brightnessMax) / 2));
}

}  // namespace Common::Behaviours
