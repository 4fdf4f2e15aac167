#include "sky/lighting.h"

#include "engine/graphics/camera.h"

REGISTER_COMPONENT(ApplyLightingSettings)

void ApplyLightingSettings::ApplyLighting() {
  for (auto* camera : engine::FindAll<engine::Camera>())
    if (camera->sky) camera->sky = info.skyboxMaterial;
  auto& surroundings = engine::TheSurroundings();
  surroundings.sky = info.skyboxMaterial;
  float strength = info.ambienIntensity;
  surroundings.ambient = info.ambientColor * engine::Color{strength, strength, strength, 1};
  surroundings.fog = info.fogEnabled;
  surroundings.fogColor = info.fogColor;
}
