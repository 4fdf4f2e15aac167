#pragma once

#include <string>

#include "engine/core/describe.h"

/// One package of coins in the coin shop.
struct PackageData {
  std::string imageName;
  std::string packageTitle;  // a translation key, and so is `labelText`
  int currencyCount = 0;
  std::string iapIdentifier;
  std::string labelText;
  std::string iapIOSIdentifier = {};
  std::string fakeCost = {};  // a price as text, which GetPriceString returns
  int isVideo = 0;            // 1: paid by watching a video
  DESCRIBE(PackageData, void, imageName, packageTitle, currencyCount, iapIdentifier, labelText,
           iapIOSIdentifier, fakeCost, isVideo)

  bool isCostVideo() const { return isVideo != 0; }
};
