#pragma once

#include <cstdint>
#include <vector>

#include "common/core/stored_record.h"

/// The stock of the coin shop's free packages. It refills completely when the waiting time of the
/// first package taken has passed.
class PlayerPurchases {
 public:
  struct VideoTime {
    int seconds = 0;      // seconds until the stock of free coin packages refills; 0 if it is full
    int numberOfAds = 0;  // the number of free coin packages left; each costs one video ad
  };
  VideoTime GetVideoInformation();
  bool CanWatchAdd() { return GetVideoInformation().numberOfAds > 0; }
  /// Uses up one of the coin shop's free packages and gives the player `coins`. It shows no video
  /// itself. Returns false if no package is left.
  bool ViewVideoForCurrency(int coins);

 private:
  /// One time for each free package taken, in seconds since 1970. At the first of them the whole
  /// stock refills.
  Common::Utils::StoredRecord<std::vector<std::int64_t>> timesOfRestores_{
      "video.times.to.restore", Common::Utils::RecordForm::OneLine};
};
