/*
 * Fades the music and runs the cycle of piece, pause and next piece, one step per OnGui call. The
 * volume heads for 0 while the music is stopped, hushed or changing its mood, and at 0 the source
 * is stopped. Insist only sets the state; the fade and the new piece follow in later OnGui calls.
 */
#include "framework/audio/music_manager.h"

#include "engine/core/clock.h"

namespace Gameplay::Audio {

REGISTER_COMPONENT(MusicManager)

void MusicManager::Init() {
  source_ = Owner().GetOrAdd<engine::SoundSource>();
  source_->volume = 0;
}

void MusicManager::OnGui() {
  if (!source_ || pieces.empty()) return;
  float step = maxVolume / volumeChangeDuration * engine::Clock::UnscaledDelta();
  const float target = changes_ || hushed ? 0 : targetVolume_;
  source_->volume += std::clamp(target - source_->volume, -step, step);
  const double now = engine::Clock::SinceStart();
  // The clamp makes the last fade step exactly as long as what is left, so the volume does reach
  // 0. Clearing `changes_` lets the next call fade in a new piece.
  if (source_->volume == 0) {
    source_->Stop();
    playing_ = changes_ = false;
  } else if (playing_ && !source_->IsPlaying()) {
    playing_ = false;
    quietUntil_ = insisted_.empty() ? now + engine::Random::Range(quiet.x, quiet.y) : 0;
  } else if (!playing_ && now >= quietUntil_) {
    source_->clip = Next().sound;
    source_->Play();
    playing_ = true;
  }
}

void MusicManager::Insist(const std::string& mood) {
  if (std::exchange(insisted_, mood) == mood) return;
  // Only a playing piece needs a fade-out; during a pause, clearing `quietUntil_` is enough to let
  // the next piece start.
  changes_ = playing_;
  quietUntil_ = 0;
}

const MusicManager::Piece& MusicManager::Next() {
  const std::string& currentMood = insisted_.empty() ? mood : insisted_;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const Piece& piece = pieces[next_++ % pieces.size()];
    if (std::ranges::find(piece.moods, currentMood) != piece.moods.end()) return piece;
  }
  // No piece has the mood, so the next one in order is played. The loop went round once: with 3
  // pieces and `next_` at 1 it ends at 4, and 4 % 3 is piece 1 again.
  return pieces[next_++ % pieces.size()];
}

}  // namespace Gameplay::Audio
