#pragma once

#include <string>

#include "engine/core/describe.h"

/// Coins that the currency shop sells as one.
struct PackageData {
  std::string imageName;
  std::string packageTitle;  // a translation key, as is the label
  int currencyCount = 0;
  std::string iapIdentifier;
  std::string labelText;
  std::string iapIOSIdentifier = {};
  std::string fakeCost = {};  // the price that is shown
  int isVideo = 0;            // 1: paid by watching a video
  DESCRIBE(PackageData, void, imageName, packageTitle, currencyCount, iapIdentifier, labelText,
           iapIOSIdentifier, fakeCost, isVideo)

  bool isCostVideo() const { return isVideo != 0; }
};
