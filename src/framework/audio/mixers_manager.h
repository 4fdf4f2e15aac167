#pragma once

#include "engine/sound/sound.h"
#include "framework/audio/game_sound.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Plays the game's sound effects, and sets the main volume.
///
///   MixersManager::Play(GameSound::JUMP);
///
/// For a positional sound, or one that a template chooses, use Sound (sound.h).
class MixersManager : public Common::Managers::Manager {
 public:
  std::string uiMixerGroup = "UI";  // the mixer group of UI sounds and of sounds without a position
  std::string musicMixerGroup = "Music";
  DESCRIBE(MixersManager, Manager, uiMixerGroup, musicMixerGroup)

  /// Plays a sound once, without a position. Does nothing if the clip or the audio managers are
  /// missing, or if the same clip started less than SoundsManager::interval ago.
  static void Play(GameSound sound);
  static void Play(const std::string& clipName);
  static void Play(std::shared_ptr<engine::Sound> clip);

  /// The main volume in decibels: 0 is normal, and -80 is silent.
  float MainVolume() const;
  void SetMainVolume(float decibels);
  bool MainMuted() const { return MainVolume() != 0; }
  void MuteMain() { SetMainVolume(-80); }
  void UnmuteMain() { SetMainVolume(0); }
  void SwapMainMute() { MainMuted() ? UnmuteMain() : MuteMain(); }

  void Init() override;
};

}  // namespace Gameplay::Audio

namespace Common::Audio {
using Gameplay::Audio::MixersManager;
}
