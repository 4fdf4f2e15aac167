#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// Videos that pay coins: how many are in stock, and how fast they come back.
class VideoPackageModule : public ModelModule {
 public:
  const Setting<int> GetMaxNumberOfAds{this, "ads.video.currency.maxnumber", 10};
  const Setting<int> TimeToResetCounter{this, "ads.video.currency.time", 60};  // seconds for one
};

}  // namespace Common::Managers
