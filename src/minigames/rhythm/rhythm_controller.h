// Plays a looping song and counts its beats by the audio position, even while the game is paused.
#pragma once

#include "engine/sound/sound_source.h"

class RhythmController {
 public:
  RhythmController();
  ~RhythmController();
  RhythmController(const RhythmController&) = delete;

  /// Sets the song and its tempo in beats a second. It starts at the next multiple of eight beats,
  /// or with the first Play.
  void SetTempoAndClip(float tempo, std::shared_ptr<engine::Sound> clip);
  void Play();
  void Pause();
  bool paused() const { return paused_; }
  /// Advances the beat count to the audio position, and switches to a queued song when it is due.
  /// Call it every frame.
  void Update();
  /// Returns the beats since the first Play, including the fraction of the current one.
  double CalculateBeatsPassed() const;

 private:
  void Begin();

  engine::Ref<engine::SoundSource> musicSource_;
  std::shared_ptr<engine::Sound> nextClip_;
  /// Seconds per beat of the queued and the playing song.
  double nextBeatLength_ = 0, beatLength_ = 1;
  double earlierBeats_ = 0;  // beats before the clip's current loop
  double time_ = 0;          // the position in the clip, in seconds
  bool started_ = false, paused_ = false;
};
