#pragma once

#include "engine/sound/sound.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Knows the mixer's groups, and turns the volume of everything.
class MixersManager : public Common::Managers::Manager {
 public:
  std::string uiMixerGroup = "UI";  // of the interface, and of sounds without a place
  std::string musicMixerGroup = "Music";
  DESCRIBE(MixersManager, Manager, uiMixerGroup, musicMixerGroup)

  /// Plays a clip once as a sound of the interface. Does nothing for none.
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
