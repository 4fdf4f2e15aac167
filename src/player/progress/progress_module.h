#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// How much experience a level takes.
class ProgressModule : public ModelModule {
 public:
  /// What the first level takes.
  const Setting<int> GetExperienceBase{this, "player.experience.base", 300};
  /// Each further level takes so many times more ...
  const Setting<float> GetExperienceMultiplier{this, "player.experience.multiplier", 1.15f};
  /// ... or so much more, if this is switched on.
  const Setting<int> GetExperienceAdditive{this, "player.experience.additive", 0};
  const Setting<bool> GetUseAdditive{this, "player.experience.use.additive", false};
};

}  // namespace Common::Managers
