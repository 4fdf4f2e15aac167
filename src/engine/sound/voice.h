// The sounds that are playing. Their times run by the clock, so that the game sees the same with
// and without a sound device; the loudest of them borrow one of the device's few sources and are
// heard. Only the engine's own sound code includes this.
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
  float volume;  // besides the source's
  bool paused = false;

  /// Goes on from there, from now on.
  void StartAt(double seconds);
  /// Seconds into the sound, now.
  double Time() const;
  bool Ended() const;

  // Once a frame
  /// Counts from the present time, which the speed of before has led to. What the loudspeakers
  /// give out runs a little late or fast: the time follows it gently.
  void Settle();
  /// 0 when it can't be heard, whatever the reason.
  float Gain() const;
  /// Lets the device's source sound like this; borrows one where there is none yet.
  void Speak(unsigned buffer);
  /// Hands the device's source back.
  void Hush();
  bool Heard() const;

 private:
  struct Settings {
    float gain = -1, pan = -2, pitch = -1;
    bool loop = false;
    bool operator==(const Settings&) const = default;
  };
  bool Loops() const { return !oneShot && source && source->loop; }
  double Speed() const;
  /// Not held to the length of the sound.
  double RunningTime() const;

  double time_ = 0, since_ = 0;  // it was at `time_` when the clock said `since_`
  double startedAt_ = 0;
  unsigned deviceSource_ = 0;
  Settings told_;
};

/// In the order they began.
extern std::vector<Voice> voices;

}  // namespace engine
