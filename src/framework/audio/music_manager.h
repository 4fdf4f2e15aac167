#pragma once

#include "common/core/claims.h"
#include "engine/sound/sound_source.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Plays the background music on its object's SoundSource: a piece that fits the mood, then a
/// pause, then the next piece.
class MusicManager : public Common::Managers::Manager {
 public:
  float maxVolume = 0.234f;
  float volumeChangeDuration = 2.5f;  // the real seconds that a fade takes
  /// The shortest and longest pause between two music tracks, in real seconds.
  engine::vec2 quiet{60, 150};
  struct Piece {
    std::shared_ptr<engine::Sound> sound;
    std::vector<std::string> moods;
    DESCRIBE(Piece, void, sound, moods)
    REQUIRED(sound)
  };
  std::vector<Piece> pieces;
  /// The mood tag by which the next music track is chosen. Changing it doesn't interrupt the
  /// current track.
  std::string mood;
  DESCRIBE(MusicManager, Manager, maxVolume, volumeChangeDuration, quiet, pieces, mood)
  REQUIRED(pieces)

  /// Fades over to music tracks tagged with the given mood now, and plays them without pauses. This
  /// overrides the member `mood` until Insist is called with an empty string.
  void Insist(const std::string& mood);

  /// The music is silent while this is claimed, for instance while other music plays.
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
