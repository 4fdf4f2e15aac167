#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

class PauseAdTimerModule : public ModelModule {
 public:
  /// If true, the play screen counts down to the next ad of the pause menu.
  const Setting<bool> GetAdTimerEnabled{this, "pause.ad.timer.enabled", false};
};

}  // namespace Common::Managers
