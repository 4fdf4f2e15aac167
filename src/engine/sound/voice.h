// A Voice is one playing sound. Its position follows the clock, so the game behaves the same with
// and without a sound device. The device has only a few sources; the loudest voices get them and
// are audible. Only the engine's sound code includes this header.
#pragma once

#include <vector>

#include "engine/sound/sound_source.h"

namespace engine {

class Voice {
 public:
  Voice(std::shared_ptr<Sound> sound, SoundSource& source, bool oneShot, float volume)
      : sound(std::move(sound)), source(source), oneShot(oneShot), volume(volume) {}

  std::shared_ptr<Sound> sound;
  Ref<SoundSource> source;
  bool oneShot;
  float volume;  // this voice's volume factor, multiplied with its SoundSource's volume
  bool paused = false;

  /// Continues playback from `seconds` into the sound.
  void StartAt(double seconds);
  /// The current playback position in seconds.
  double Time() const;
  bool Ended() const;

  /// Updates the stored playback position, so that a change of pitch only affects the future, and
  /// nudges it towards the audio device's position, which drifts a little. Called once in each
  /// frame.
  void SyncWithDevice();
  /// The final volume factor, with source, mixer and overall volume; 0 while muted or paused.
  float Gain() const;
  /// Applies the voice's settings to its device source, and acquires a source first if it has none.
  void PlayOnDevice(unsigned buffer);
  /// Releases the voice's source on the audio device, which makes the voice inaudible.
  void ReleaseSource();
  bool HasSource() const;

 private:
  struct Settings {
    float gain = -1, pan = -2, pitch = -1;
    bool loop = false;
    bool operator==(const Settings&) const = default;
  };
  bool Loops() const { return !oneShot && source && source->loop; }
  double Speed() const;
  /// The playback position without clamping or wrapping it to the sound's length.
  double RunningTime() const;

  double time_ = 0, since_ = 0;  // the playback position was `time_` at the clock time `since_`
  double startedAt_ = 0;
  unsigned deviceSource_ = 0;
  Settings applied_;  // the settings that the device source has now
};

/// All playing voices, the oldest first.
extern std::vector<Voice> voices;

}  // namespace engine
