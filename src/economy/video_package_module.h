#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the coin shop's packages that are paid for by watching a video ad: how many are
/// in stock, and when the stock refills.
class VideoPackageModule : public ModelModule {
 public:
  const Setting<int> GetMaxNumberOfAds{this, "ads.video.currency.maxnumber", 10};
  /// The seconds from taking the first free package out of a full stock until the stock refills.
  const Setting<int> TimeToResetCounter{this, "ads.video.currency.time", 60};
};

}  // namespace Common::Managers
