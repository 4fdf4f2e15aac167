#pragma once

#include "engine/sound/sound_source.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Fades the music in and out, one piece after the other, on the SoundSource beside it.
class MusicManager : public Common::Managers::Manager {
 public:
  float maxVolume = 0.234f;
  float volumeChangeDuration = 2.5f;  // real seconds from silence to that volume
  std::vector<std::shared_ptr<engine::Sound>> pieces;
  DESCRIBE(MusicManager, Manager, maxVolume, volumeChangeDuration, pieces)
  REQUIRED(pieces)

  void Play() { targetVolume_ = maxVolume; }
  void Stop() { targetVolume_ = 0; }
  bool IsPlaying() const { return source_ && source_->IsPlaying(); }

  void Init() override;
  void OnGui() override;

 private:
  engine::Ref<engine::SoundSource> source_;
  float targetVolume_ = 0;
  std::size_t next_ = 0;
};

}  // namespace Gameplay::Audio

namespace Common::Audio {
using Gameplay::Audio::MusicManager;
}
