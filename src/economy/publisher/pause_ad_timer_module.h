#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

class PauseAdTimerModule : public ModelModule {
 public:
  /// The play screen counts down to the next advertisement.
  const Setting<bool> GetAdTimerEnabled{this, "pause.ad.timer.enabled", false};
};

}  // namespace Common::Managers
