// Components that set how the renderer on their object looks.
#pragma once

#include "engine/graphics/renderer.h"

namespace Common::Behaviours {

/// Sets the renderer's materials in every frame, which undoes any other change to them.
class ApplyMaterialsToRenderer : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Material>> materials;
  DESCRIBE(ApplyMaterialsToRenderer, engine::Component, materials)
  void OnGui() override;
};

/// Scales its object, a glowing flare sprite, once by the average of the two brightness limits.
/// Despite the name, the camera's angle has no effect.
class LensFlareBrightnessPerCameraAngle : public engine::Component {
 public:
  float brightnessMin = 0, brightnessMax = 3;
  DESCRIBE(LensFlareBrightnessPerCameraAngle, engine::Component, brightnessMin, brightnessMax)
  void OnCreated() override;
};

}  // namespace Common::Behaviours
