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
  /// The stereo pan of a sound at the left or right edge of the screen.
  static constexpr float PAN_STEREO_FROM_POSITION_FACTOR = 0.5f;

  std::shared_ptr<engine::Sound> clip;  // if null, nothing is played
  std::string mixerGroup;
  EVolumeFrom volumeFrom = EVolumeFrom::MANUAL;
  float volume = 1;         // 0..1; Play overwrites it if `volumeFrom` is POSITION
  float maxDistance = 150;  // the distance from the camera at which a positional sound is silent
  float loudest = 1;        // the volume of a positional sound right at the camera
  EPanStereoFrom panStereoFrom = EPanStereoFrom::MANUAL;
  float panStereo = 0;  // -1 left..1 right
  float pitch = 1;
  float randomizePitch = 0;  // the width of the random range around `pitch`
  DESCRIBE(Sound, void, clip, mixerGroup, volumeFrom, volume, maxDistance, loudest, panStereoFrom,
           panStereo, pitch, randomizePitch)

  /// Makes a positional sound that is audible up to `maxDistance`.
  static Sound InTheWorld(std::shared_ptr<engine::Sound> clip, float maxDistance);

  /// Plays the sound once. If `volumeFrom` or `panStereoFrom` is POSITION, that value comes from
  /// where `parent` is; with null, both stay as they are.
  void Play(const engine::Object* parent = nullptr);

  void CalculateVolumeFromDistanceLinear(const engine::Object& parent);
  void CalculatePanStereoFromPosition(const engine::Object& parent);
};
DESCRIBE_ENUM_IN(Sound, EVolumeFrom, POSITION, MANUAL)
DESCRIBE_ENUM_IN(Sound, EPanStereoFrom, POSITION, MANUAL)

}  // namespace Common::Managers::Audio
