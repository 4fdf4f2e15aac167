#pragma once

#include "engine/graphics/air.h"
#include "engine/graphics/material.h"

/// Overrides the scene's ambient light, fog and skybox from the call of ApplyLighting until another
/// one overrides them or this component is destroyed.
class ApplyLightingSettings : public engine::Component {
 public:
  struct LightingInfo {
    std::shared_ptr<engine::Material> skyboxMaterial;
    engine::Color ambientColor{0.5f, 0.5f, 0.5f, 1};
    float ambienIntensity = 1;
    bool fogEnabled = false;
    engine::Color fogColor{0.5f, 0.5f, 0.5f, 1};
    // The effects that belong to this lighting. ApplyLighting doesn't start them.
    bool hasRain = false, hasNightVignette = false, hasHalosAndLights = false;
    DESCRIBE(LightingInfo, void, skyboxMaterial, ambientColor, ambienIntensity, fogEnabled,
             fogColor, hasRain, hasNightVignette, hasHalosAndLights)
  };
  LightingInfo info;
  DESCRIBE(ApplyLightingSettings, engine::Component, info)
  OPERATIONS(ApplyLightingSettings, ApplyLighting)

  void ApplyLighting();

 private:
  engine::Ref<engine::Air> air_;
};
