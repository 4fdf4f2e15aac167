// Plays sounds.
//
//   auto& engineNoise = Owner().Add<SoundSource>();
//   engineNoise.clip = Load<Sound>("Audio/engine");
//   engineNoise.loop = true;
//   engineNoise.Play();
//
// A source's sounds stop when it or its object is disabled. They run on real time, so they go on
// while the game is paused, but they wait while the window has no focus. Playback times advance
// even without a sound device.
#pragma once

#include "engine/core/object.h"
#include "engine/sound/sound.h"

namespace engine {

/// Changes of volume, pan, pitch, loop, mute and group affect playing sounds at once; a new clip
/// takes effect with the next `Play`. The sound is not positional: for that, set volume and pan
/// yourself.
class SoundSource : public Component {
 public:
  std::shared_ptr<Sound> clip;
  float volume = 1;  // 0..1
  float pan = 0;     // -1 left..1 right
  float pitch = 1;   // speed: 2 is an octave higher and half as long
  bool loop = false;
  bool mute = false;  // silences the sound, while playback goes on
  std::string group;  // the mixer group; empty means the master group
  bool playWhenEnabled = false;
  DESCRIBE(SoundSource, Component, clip, volume, pan, pitch, loop, mute, group, playWhenEnabled)

  /// Starts the clip from its beginning, or from where it was paused.
  void Play();
  void Stop();
  void Pause();
  void Unpause();
  /// True while the clip or a one-shot sound of this source is playing or paused.
  bool IsPlaying() const;

  /// The clip's playback position in seconds. While it isn't playing, this is where the next `Play`
  /// starts, usually 0.
  double Time() const;
  /// Seeks to that position. If the clip isn't playing, the next `Play` starts there.
  void SetTime(double seconds);

  /// Plays a sound once, on top of the clip, with this source's pan, pitch and group. `volume` is
  /// multiplied with the source's.
  void PlayOneShot(std::shared_ptr<Sound> sound, float volume = 1);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  double startAt_ = 0;
};

}  // namespace engine
