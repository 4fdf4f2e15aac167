#pragma once

#include <map>

#include "engine/sound/mixer.h"
#include "framework/audio/sound.h"
#include "framework/managers/manager.h"

namespace Common::Managers {

/// Plays sound effects on a pool of SoundSources, with a cooldown for each clip.
class SoundsManager : public Manager {
 public:
  std::shared_ptr<engine::Mixer> mixer;
  /// Real seconds before the same clip may start again; earlier requests for it are dropped.
  float interval = 1;
  DESCRIBE(SoundsManager, Manager, mixer, interval)

  void PlaySound(const Audio::Sound& config);
  bool IsPlayingClip(const std::shared_ptr<engine::Sound>& clip) const;

  /// False while all audio is switched off, which means that the listener's volume is 0.
  static bool SoundEnabled() { return engine::Listener::Volume() > 0; }
  static void SetSoundEnabled(bool enabled) { engine::Listener::SetVolume(enabled ? 1 : 0); }

  /// The playback speed of all sounds; 1 is normal.
  float masterPitch() const { return mixer ? mixer->Level("masterPitch") : 1; }
  void SetMasterPitch(float pitch) {
    if (mixer) mixer->SetLevel("masterPitch", pitch);
  }

  void Init() override;

 private:
  /// The real time from which each clip may play again.
  std::map<const engine::Sound*, double> cooldownEnds_;
};

}  // namespace Common::Managers
