#pragma once

#include "engine/core/object.h"
#include "engine/graphics/material.h"

/// Cross-fades the skybox material between day and night. It belongs on the same object as a
/// SunController.
class SkyboxController : public engine::Component {
 public:
  /// Further materials, such as those of clouds and stars, that get the sky's day-to-night fade.
  std::vector<std::shared_ptr<engine::Material>> alongside;
  DESCRIBE(SkyboxController, engine::Component, alongside)

  /// Returns 0 by day and 1 at night, and values between at dusk and dawn.
  float NightFactor() const;

  void OnFrame() override;

 private:
  void TakeSky();

  std::shared_ptr<engine::Material> skyboxMaterial_;
};
