// Tells the beat of looping music by what is heard, also while the game's time stands still.
#pragma once

#include "engine/sound/sound_source.h"

class RhythmController {
 public:
  RhythmController();
  ~RhythmController();
  RhythmController(const RhythmController&) = delete;

  /// In beats a second. From the next line of eight beats on, or with the first Play.
  void SetTempoAndClip(float tempo, std::shared_ptr<engine::Sound> clip);
  void Play();
  void Pause();
  bool paused() const { return paused_; }
  /// In each frame.
  void Update();
  /// Since the music began.
  double CalculateBeatsPassed() const;

 private:
  void Begin();

  engine::Ref<engine::SoundSource> musicSource_;
  std::shared_ptr<engine::Sound> nextClip_;
  double nextBeatLength_ = 0, beatLength_ = 1;  // seconds
  double before_ = 0;                           // beats that were over when the clip began anew
  double time_ = 0;                             // of the clip
  bool started_ = false, paused_ = false;
};
