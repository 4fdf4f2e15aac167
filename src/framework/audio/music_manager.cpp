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
  source_->volume += std::clamp(targetVolume_ - source_->volume, -step, step);
  if (source_->volume == 0) {
    source_->Stop();
  } else if (!source_->IsPlaying()) {
    source_->clip = pieces[next_++ % pieces.size()];
    source_->Play();
  }
}

}  // namespace Gameplay::Audio
