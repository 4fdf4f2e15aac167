#pragma once

#include <cstdint>
#include <vector>

#include "common/core/stored_record.h"

/// The stock of the coin shop's free packages. It refills completely when the waiting time of the
/// first package taken has passed.
class PlayerPurchases {
 public:
  struct VideoTime {
    int seconds = 0;      // the seconds until the stock of free packages refills; 0 if it is full
    int numberOfAds = 0;  // the free coin packages that are left, each for one video
  };
  VideoTime GetVideoInformation();
  bool CanWatchAdd() { return GetVideoInformation().numberOfAds > 0; }
  /// Takes one free package from the stock and gives the player `coins`; it shows no video itself.
  /// Returns false if none is left.
  bool ViewVideoForCurrency(int coins);

 private:
  /// One time for each free package taken, in seconds since 1970. At the first of them the whole
  /// stock refills.
  Common::Utils::StoredRecord<std::vector<std::int64_t>> timesOfRestores_{
      "video.times.to.restore", Common::Utils::RecordForm::OneLine};
};
