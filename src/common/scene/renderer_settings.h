// Components that set how the renderer on their object looks.
#pragma once

#include "engine/graphics/renderer.h"

namespace Common::Behaviours {

/// Keeps these materials on the renderer, whatever else replaces them.
class ApplyMaterialsToRenderer : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Material>> materials;
  DESCRIBE(ApplyMaterialsToRenderer, engine::Component, materials)
  void OnGui() override;
};

/// Gives a flare, the glowing SpriteRenderer on its object, the brightness halfway between the two
/// limits. A brightness of 1 is the size that the flare has in its template, and 0 hides it.
class LensFlareBrightnessPerCameraAngle : public engine::Component {
 public:
  float brightnessMin = 0, brightnessMax = 3;
  DESCRIBE(LensFlareBrightnessPerCameraAngle, engine::Component, brightnessMin, brightnessMax)
  void OnCreated() override;
};

}  // namespace Common::Behaviours
