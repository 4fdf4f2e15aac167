#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Settings for the experience that each level needs.
class ProgressModule : public ModelModule {
 public:
  /// The experience that the first level needs.
  const Setting<int> GetExperienceBase{this, "player.experience.base", 300};
  /// The factor by which each level needs more than the one before.
  const Setting<float> GetExperienceMultiplier{this, "player.experience.multiplier", 1.15f};
  /// With GetUseAdditive, each level needs this much more instead.
  const Setting<int> GetExperienceAdditive{this, "player.experience.additive", 0};
  const Setting<bool> GetUseAdditive{this, "player.experience.use.additive", false};
};

}  // namespace Common::Managers
