#include "minigames/rhythm/rhythm_controller.h"

#include <algorithm>
#include <cmath>

RhythmController::RhythmController() {
  musicSource_ = engine::CreateObject("rhythmMusic").Add<engine::SoundSource>();
  musicSource_->loop = true;
  musicSource_->volume = 0.35f;  // as loud as the other music, and below the player's own notes
  musicSource_->group = "Music";
}
RhythmController::~RhythmController() {
  if (musicSource_) engine::Destroy(&musicSource_->Owner());
}

void RhythmController::SetTempoAndClip(float tempo, std::shared_ptr<engine::Sound> clip) {
  nextClip_ = std::move(clip);
  nextBeatLength_ = 1 / std::max(tempo, 0.01f);
}

void RhythmController::Begin() {
  musicSource_->clip = std::exchange(nextClip_, nullptr);
  beatLength_ = nextBeatLength_;
  time_ = 0;
  musicSource_->Play();
}

void RhythmController::Play() {
  if (!started_) {
    started_ = true;
    Begin();
  } else if (std::exchange(paused_, false)) {
    musicSource_->Unpause();
  }
}

void RhythmController::Pause() {
  if (!started_ || std::exchange(paused_, true)) return;
  musicSource_->Pause();
}

double RhythmController::CalculateBeatsPassed() const {
  return earlierBeats_ + time_ / beatLength_;
}

void RhythmController::Update() {
  if (!started_ || paused_) return;
  const double now = musicSource_->Time();
  // If the position has jumped far back, the song has started again from its beginning.
  if (now < time_ - musicSource_->clip->Length() / 2)
    earlierBeats_ += std::round(musicSource_->clip->Length() / beatLength_);
  else if (now < time_)
    return;  // the music's reported position can jump back a little, which is ignored
  time_ = now;
  // The next song starts only when the number of passed beats is a multiple of this.
  constexpr double SwitchInterval = 8;
  const double beats = CalculateBeatsPassed(),
               lastSwitchBeat = std::floor(beats / SwitchInterval) * SwitchInterval;
  if (nextClip_ && beats - lastSwitchBeat < 0.5) {
    earlierBeats_ = lastSwitchBeat;
    Begin();
  }
}
