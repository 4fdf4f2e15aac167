#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Settings for the experience that each level needs.
class ProgressModule : public ModelModule {
 public:
  /// The experience needed to get from level 1 to level 2.
  const Setting<int> GetExperienceBase{this, "player.experience.base", 300};
  /// The factor by which each level needs more experience than the one before, unless
  /// GetUseAdditive is set.
  const Setting<float> GetExperienceMultiplier{this, "player.experience.multiplier", 1.15f};
  /// How much more experience each level needs than the one before, if GetUseAdditive is set.
  const Setting<int> GetExperienceAdditive{this, "player.experience.additive", 0};
  const Setting<bool> GetUseAdditive{this, "player.experience.use.additive", false};
};

}  // namespace Common::Managers
