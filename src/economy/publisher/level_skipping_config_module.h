#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The setting for how often a player must fail at a level before it can be skipped for a video.
class LevelSkippingConfigModule : public ModelModule {
 public:
  const Setting<int> GetFailuresCountToSeeRewardedAd{this, "rewardedad.minfailures", 0};
  bool IsLevelSkippable(int failures) const {
    return failures >= GetFailuresCountToSeeRewardedAd();
  }
};

}  // namespace Common::Managers
