/*
 * Puts the lighting into an Air component of its own, which is created at the first call and
 * reused later.
 */
#include "sky/lighting.h"

#include "engine/graphics/camera.h"

REGISTER_COMPONENT(ApplyLightingSettings)

void ApplyLightingSettings::ApplyLighting() {
  for (auto* camera : engine::FindAll<engine::Camera>())
    if (camera->sky) camera->sky = info.skyboxMaterial;
  // Leaves one Air enabled among these components, and enables this one's again if another had
  // taken over.
  for (auto* other : engine::FindAll<ApplyLightingSettings>())
    if (other->air_) other->air_->SetEnabled(other == this);
  if (!air_) air_ = Owner().Add<engine::Air>();
  air_->order = 1;  // so that it overrides the SunController's, whose order is 0
  air_->sky = info.skyboxMaterial;
  float strength = info.ambienIntensity;
  air_->ambient = info.ambientColor * engine::Color{strength, strength, strength, 1};
  air_->fog = info.fogEnabled;
  air_->fogColor = info.fogColor;
}
