#pragma once

#include "common/core/claims.h"
#include "engine/sound/sound_source.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Plays the music, on the SoundSource beside it: a piece that fits the moment, then it is quiet
/// for a while, then the next one.
class MusicManager : public Common::Managers::Manager {
 public:
  float maxVolume = 0.234f;
  float volumeChangeDuration = 2.5f;  // real seconds from silence to that volume
  engine::vec2 quiet{60, 150};        // real seconds between two pieces, at least and at most
  struct Piece {
    std::shared_ptr<engine::Sound> sound;
    std::vector<std::string> moods;
    DESCRIBE(Piece, void, sound, moods)
    REQUIRED(sound)
  };
  std::vector<Piece> pieces;
  /// Of the moment. The next piece has it; the one that plays goes on to its end.
  std::string mood;
  DESCRIBE(MusicManager, Manager, maxVolume, volumeChangeDuration, quiet, pieces, mood)
  REQUIRED(pieces)

  /// Changes at once to pieces of that mood, and keeps to it until it is asked for another one, or
  /// for none.
  void Insist(const std::string& mood);

  /// Silent as long as somebody claims it: other music is heard.
  Common::Claims hushed;

  void Play() { targetVolume_ = maxVolume; }
  void Stop() { targetVolume_ = 0; }
  bool IsPlaying() const { return source_ && source_->IsPlaying(); }

  void Init() override;
  void OnGui() override;

 private:
  engine::Ref<engine::SoundSource> source_;
  float targetVolume_ = 0;
  const Piece& Next();

  std::size_t next_ = 0;
  std::string insisted_;
  bool playing_ = false, changes_ = false;
  double quietUntil_ = 0;
};

}  // namespace Gameplay::Audio

namespace Common::Audio {
using Gameplay::Audio::MusicManager;
}
