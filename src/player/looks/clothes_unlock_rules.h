#pragma once

namespace ClothesUnlockRules {

/// Videos still to be watched until a skin may be worn: 0 or less if it may be.
int AdsNeededForItem(int skinId);
void OnVideoWatched();

}  // namespace ClothesUnlockRules
