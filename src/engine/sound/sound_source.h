// Plays sounds.
//
//   auto& engineNoise = Owner().Add<SoundSource>();
//   engineNoise.clip = Load<Sound>("Audio/engine");
//   engineNoise.loop = true;
//   engineNoise.Play();
//
// All sounds stop when the component or its object is switched off, run on real time also while
// the game's time stands still, and wait while the window has no focus. Without a sound device
// they run just the same.
#pragma once

#include "engine/core/object.h"
#include "engine/sound/sound.h"

namespace engine {

/// Volume, pan, pitch, loop, mute and group act at once on what is playing; another clip with the
/// next `Play`. Place and distance change nothing: who wants that sets volume and pan.
class SoundSource : public Component {
 public:
  std::shared_ptr<Sound> clip;
  float volume = 1;  // 0..1
  float pan = 0;     // -1 left..1 right
  float pitch = 1;   // speed: 2 is an octave higher and half as long
  bool loop = false;
  bool mute = false;  // silent, while the time goes on
  std::string group;  // of the mixer; none is the master
  bool playWhenEnabled = false;
  DESCRIBE(SoundSource, Component, clip, volume, pan, pitch, loop, mute, group, playWhenEnabled)

  /// Starts the clip from its beginning, or from where it was paused.
  void Play();
  void Stop();
  void Pause();
  void Unpause();
  /// Also true while paused: false means stopped, ended or never started.
  bool IsPlaying() const;

  /// Seconds into the clip, as heard at this moment: runs smoothly between the device's reports.
  /// 0 when nothing plays.
  double Time() const;
  /// Jumps there; a clip that is not playing will start there.
  void SetTime(double seconds);

  /// Plays a sound besides the clip, with this source's settings.
  void PlayOneShot(std::shared_ptr<Sound> sound, float volume = 1);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  double startAt_ = 0;
};

}  // namespace engine
