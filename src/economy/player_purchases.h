#pragma once

#include <cstdint>
#include <vector>

#include "common/core/stored_record.h"

/// Free packages of coins: some are in stock, and when the first one that was taken is due, all are
/// there again.
class PlayerPurchases {
 public:
  struct VideoTime {
    int seconds = 0;  // until there are more; 0 if none are missing
    int numberOfAds = 0;
  };
  VideoTime GetVideoInformation();
  bool CanWatchAdd() { return GetVideoInformation().numberOfAds > 0; }
  /// Takes a package of so many coins. False: none is left.
  bool ViewVideoForCurrency(int coins);

 private:
  Common::Utils::StoredRecord<std::vector<std::int64_t>> timesOfRestores_{
      "video.times.to.restore", Common::Utils::RecordForm::OneLine};  // UTC, the next one first
};
