#pragma once

#include "economy/watch_x_ads_pop_up_state.h"

namespace States {

/// The popup that removes all ads once the player has watched a stored number of videos
/// ("ads.adsleft", 1 at first). It opens again after each video until none is left.
class WatchAdsRemoveAdsState : public WatchXAdsPopUpState {
 public:
  DESCRIBE(WatchAdsRemoveAdsState, WatchXAdsPopUpState)

  bool canShowBanner() const override { return false; }
  /// Opens the popup with the number of videos that are still to be watched. Ignores the parameter.
  void StartState(const StartParameterPtr& parameter) override;

 private:
  bool RecordsEveryVideo() const override { return true; }
  static void CountVideo();
};

}  // namespace States
