#pragma once

#include "economy/paid_times.h"

/// The stock of the coin shop's free packages. It refills completely when the waiting time of the
/// first package taken has passed.
class PlayerPurchases {
 public:
  struct VideoTime {
    int seconds = 0;      // seconds until the stock of free coin packages refills; 0 if it is full
    int numberOfAds = 0;  // the number of free coin packages left; each costs one video ad
  };
  /// Returns the present stock. If the clock was set back, the wait for the refill begins again.
  VideoTime GetVideoInformation();
  bool CanWatchAdd() { return GetVideoInformation().numberOfAds > 0; }
  /// Uses up one of the coin shop's free packages and gives the player `coins`. It shows no video
  /// itself. Returns false if no package is left.
  bool ViewVideoForCurrency(int coins);

 private:
  /// The times at which the stock refills, each one waiting time after the first package was taken
  /// from a full stock.
  PaidTimes refills_{"video.times.to.restore", 1};
};
