#pragma once

#include <array>
#include <map>

#include "engine/sound/sound.h"
#include "framework/audio/game_sound.h"
#include "framework/managers/manager.h"

namespace Gameplay::Audio {

/// Loads and caches the sound clips in content/Audio/.
class ClipsManager : public Common::Managers::Manager {
 public:
  DESCRIBE(ClipsManager, Manager)

  /// Returns the sound's clip. Logs a warning and returns null if its file is missing.
  std::shared_ptr<engine::Sound> GetClipFor(GameSound sound) const;
  std::shared_ptr<engine::Sound> GetClipFor(const std::string& clipName);

  void Init() override;

 private:
  std::array<std::shared_ptr<engine::Sound>, EnumeratorsOfGameSound.size()> pairs_;
  std::map<std::string, std::shared_ptr<engine::Sound>> named_;
};

}  // namespace Gameplay::Audio

namespace Common::Audio {
using Gameplay::Audio::ClipsManager;
}
