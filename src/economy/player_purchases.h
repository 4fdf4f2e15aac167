#pragma once

#include <cstdint>
#include <vector>

#include "common/core/stored_record.h"

/// The stock of the coin shop's free packages. It refills completely when the waiting time of the
/// first package taken has passed.
class PlayerPurchases {
 public:
  struct VideoTime {
    int seconds = 0;      // the seconds until the stock refills; 0 if it is full
    int numberOfAds = 0;  // the packages that are left
  };
  VideoTime GetVideoInformation();
  bool CanWatchAdd() { return GetVideoInformation().numberOfAds > 0; }
  /// Takes one package from the stock and pays its coins. Returns false if none is left.
  bool ViewVideoForCurrency(int coins);

 private:
  /// When the packages that were taken come back, in seconds since 1970, the earliest first.
  Common::Utils::StoredRecord<std::vector<std::int64_t>> timesOfRestores_{
      "video.times.to.restore", Common::Utils::RecordForm::OneLine};
};
