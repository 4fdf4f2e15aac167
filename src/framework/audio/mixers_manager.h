#pragma once

#include "engine/sound/sound.h"
#include "framework/audio/game_sound.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Plays the game's sound effects, and turns the volume of everything.
///
///   MixersManager::Play(GameSound::JUMP);
///
/// What sounds from its place in the world, or is chosen in a template, is a Sound (sound.h).
class MixersManager : public Common::Managers::Manager {
 public:
  std::string uiMixerGroup = "UI";  // of the interface, and of sounds without a place
  std::string musicMixerGroup = "Music";
  DESCRIBE(MixersManager, Manager, uiMixerGroup, musicMixerGroup)

  /// Once, from the middle. Silent without the services, and for a clip that is none.
  static void Play(GameSound sound);
  static void Play(const std::string& clipName);
  static void Play(std::shared_ptr<engine::Sound> clip);

  /// In decibels: 0 is normal, -80 silent.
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
