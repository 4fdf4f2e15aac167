#pragma once

#include <memory>

#include "engine/core/object.h"
#include "engine/sound/sound.h"

namespace Common::Managers::Audio {

/// A sound effect that a template chooses as a component's field, or that comes from a place in the
/// world. All others are played by MixersManager::Play.
struct Sound {
  enum class EVolumeFrom { POSITION, MANUAL };
  enum class EPanStereoFrom { POSITION, MANUAL };
  /// How far the edges of the screen are to the side.
  static constexpr float PAN_STEREO_FROM_POSITION_FACTOR = 0.5f;

  std::shared_ptr<engine::Sound> clip;  // without one nothing is played
  std::string mixerGroup;
  EVolumeFrom volumeFrom = EVolumeFrom::MANUAL;
  float volume = 1;         // 0..1
  float maxDistance = 150;  // from the camera, where a volume from the position is 0
  float loudest = 1;        // what it is right beside the camera
  EPanStereoFrom panStereoFrom = EPanStereoFrom::MANUAL;
  float panStereo = 0;  // -1 left..1 right
  float pitch = 1;
  float randomizePitch = 0;  // width of the band around `pitch` that is drawn from
  DESCRIBE(Sound, void, clip, mixerGroup, volumeFrom, volume, maxDistance, loudest, panStereoFrom,
           panStereo, pitch, randomizePitch)

  /// One that is heard from so far at most, from where its parent is.
  static Sound InTheWorld(std::shared_ptr<engine::Sound> clip, float maxDistance);

  /// `parent` is where it comes from; none for sounds of the interface.
  void Play(const engine::Object* parent = nullptr);

  void CalculateVolumeFromDistanceLinear(const engine::Object& parent);
  void CalculatePanStereoFromPosition(const engine::Object& parent);
};
DESCRIBE_ENUM_IN(Sound, EVolumeFrom, POSITION, MANUAL)
DESCRIBE_ENUM_IN(Sound, EPanStereoFrom, POSITION, MANUAL)

}  // namespace Common::Managers::Audio
