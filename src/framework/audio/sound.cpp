/*
 * Works out a sound effect's volume and pan from its place relative to the main camera, then hands
 * the effect to SoundsManager. The results go into the Sound's own fields, so they have to be
 * computed before PlaySound reads them. Without a main camera, a warning is logged and the fields
 * keep their previous values.
 */
#include "framework/audio/sound.h"

#include "common/scene/camera_handle.h"
#include "engine/core/log.h"
#include "engine/graphics/window.h"
#include "framework/audio/sounds_manager.h"

namespace Common::Managers::Audio {

// Volume and pan are only computed if Play gets a parent; without one, the sound plays at volume 1
// in the centre.
Sound Sound::InTheWorld(std::shared_ptr<engine::Sound> clip, float maxDistance) {
  return {.clip = std::move(clip),
          .mixerGroup = "UI",
          .volumeFrom = EVolumeFrom::POSITION,
          .maxDistance = maxDistance,
          .panStereoFrom = EPanStereoFrom::POSITION};
}

void Sound::Play(const engine::Object* parent) {
  if (parent && volumeFrom == EVolumeFrom::POSITION) CalculateVolumeFromDistanceLinear(*parent);
  if (parent && panStereoFrom == EPanStereoFrom::POSITION) CalculatePanStereoFromPosition(*parent);
  Manager::Get<SoundsManager>().PlaySound(*this);
}

void Sound::CalculateVolumeFromDistanceLinear(const engine::Object& parent) {
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera)
    return engine::Log::Warning(
        "There's no main camera - we can't calculate volume from worldPosition");
  float distance = glm::distance(camera->Owner().Position(), parent.Position());
  // The volume falls in a straight line: with `maxDistance` 150 and `loudest` 1, it is 0.6 at
  // distance 60 and 0 from 150 on.
  volume = loudest * engine::Clamp01((maxDistance - distance) / maxDistance);
}

void Sound::CalculatePanStereoFromPosition(const engine::Object& parent) {
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera)
    return engine::Log::Warning(
        "There's no main camera - we can't calculate pan stereo from worldPosition");
  float across =
      camera->ToScreen(parent.Position()).x / static_cast<float>(engine::Window::Width());
  // `across` is 0 at the left edge of the screen and 1 at the right. With the factor 0.5, the
  // edges give -0.5 and 0.5, the centre gives 0, and 0.75 gives 0.25.
  panStereo = (across - 0.5f) * 2 * PAN_STEREO_FROM_POSITION_FACTOR;
}

}  // namespace Common::Managers::Audio
