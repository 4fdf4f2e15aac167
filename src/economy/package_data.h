#pragma once

#include <string>

#include "engine/core/describe.h"

/// One package of coins in the coin shop.
struct PackageData {
  std::string imageName;
  std::string packageTitle;  // the translation key of the package's name
  int currencyCount = 0;
  std::string iapIdentifier;
  std::string labelText;
  std::string iapIOSIdentifier = {};
  std::string fakeCost = {};  // a price as text, for display only; may be empty
  int isVideo = 0;            // 1: paid by watching a video; 0: paid with real money
  DESCRIBE(PackageData, void, imageName, packageTitle, currencyCount, iapIdentifier, labelText,
           iapIOSIdentifier, fakeCost, isVideo)

  bool isCostVideo() const { return isVideo != 0; }
};
