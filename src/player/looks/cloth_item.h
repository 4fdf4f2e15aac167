#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "player/looks/skin_list.h"

/// The tile of one piece of clothing, with the price on its lock.
class ClothItem : public engine::Component {
 public:
  engine::Ref<engine::Image> clothImage;
  engine::Ref<engine::Text> numberOfAdsNeeded, currencyText;
  /// The lock icons of clothing that costs video ads and that costs coins.
  engine::Ref<engine::Object> tvBg, currencyLock;
  DESCRIBE(ClothItem, engine::Component, clothImage, numberOfAdsNeeded, currencyText, tvBg,
           currencyLock)
  REQUIRED(clothImage, numberOfAdsNeeded, currencyText, tvBg, currencyLock)

  /// Shows on the tile's lock the `needed` number of video ads (if `videos`) or coins; 0 or less
  /// hides the lock.
  void Revalidate(int needed, bool videos) {
    (videos ? numberOfAdsNeeded : currencyText)->text = std::to_string(needed);
    tvBg->SetActive(needed > 0 && videos);
    currencyLock->SetActive(needed > 0 && !videos);
  }
};
