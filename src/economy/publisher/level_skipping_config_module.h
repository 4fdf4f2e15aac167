#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Whoever fails at a level again and again may be offered to skip it for a reward.
class LevelSkippingConfigModule : public ModelModule {
 public:
  const Setting<int> GetFailuresCountToSeeRewardedAd{this, "rewardedad.minfailures", 0};
  bool IsLevelSkippable(int failures) const {
    return failures >= GetFailuresCountToSeeRewardedAd();
  }
};

}  // namespace Common::Managers
