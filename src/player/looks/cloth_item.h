#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "player/looks/skin_list.h"

/// The tile of one piece of clothing, with the price on its lock.
class ClothItem : public engine::Component {
 public:
  engine::Ref<engine::Image> clothImage;
  engine::Ref<engine::Text> numberOfAdsNeeded, currencyText;
  engine::Ref<engine::Object> tvBg, currencyLock;  // the locks for videos and for coins
  DESCRIBE(ClothItem, engine::Component, clothImage, numberOfAdsNeeded, currencyText, tvBg,
           currencyLock)
  REQUIRED(clothImage, numberOfAdsNeeded, currencyText, tvBg, currencyLock)

  /// Shows how many videos or coins are `needed`; 0 or less hides the lock.
  void Revalidate(int needed, bool videos) {
    (videos ? numberOfAdsNeeded : currencyText)->text = std::to_string(needed);
    tvBg->SetActive(needed > 0 && videos);
    currencyLock->SetActive(needed > 0 && !videos);
  }
};
