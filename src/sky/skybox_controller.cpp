/*
 * Waits until the player has a body, then moves the sky material from the main camera to the Air
 * on this object, and from then on writes the night factor into the material's alpha transition in
 * each frame.
 */
#include "sky/skybox_controller.h"

#include "common/scene/camera_handle.h"
#include "engine/graphics/air.h"
#include "ports/player_port.h"
#include "sky/sun_controller.h"

REGISTER_COMPONENT(SkyboxController)

using engine::Clamp01;

float SkyboxController::NightFactor() const {
  const auto* sun = Owner().Get<SunController>();
  if (!sun) return 0;
  float time = sun->currentTimeOfDay();
  if (time >= sun->nightStartTime || time < sun->dayComingTime) return 1;
  // Dusk: with the sun's default times, 0.829 is a quarter of the way from 0.8 to 0.916 and gives
  // 0.25.
  if (time >= sun->nightComingTime)
    return Clamp01((time - sun->nightComingTime) / (sun->nightStartTime - sun->nightComingTime));
  return 1 - Clamp01((time - sun->dayComingTime) / (sun->dayStartTime - sun->dayComingTime));
}

void SkyboxController::TakeSky() {
  if (engine::Camera* camera = CameraHandle::Main())
    skyboxMaterial_ = std::exchange(camera->sky, nullptr);
  // Covers both a missing camera and a camera without a sky.
  if (!skyboxMaterial_) skyboxMaterial_ = engine::Load<engine::Material>("defaultSkybox");
  Owner().GetOrAdd<engine::Air>().sky = skyboxMaterial_;
}

void SkyboxController::OnFrame() {
  if (!skyboxMaterial_ && Dunmarl::PlayerPort::get().Body()) TakeSky();
  if (!skyboxMaterial_) return;
  const engine::Color night{0, 0, 0, NightFactor()};
  skyboxMaterial_->SetColor("_Transition", night);
  for (const auto& material : alongside) material->SetColor("_Transition", night);
}
