#pragma once

#include "player/looks/body_part.h"

namespace ClothesUnlockRules {

/// The videos or coins, whichever the settings choose, that a piece still costs; 0 or less if it is
/// unlocked.
int Needed(BodyPart part, int skinId);
/// How many more videos unlock a skin; 0 or less if it is unlocked.
int AdsNeededForItem(int skinId);
void OnVideoWatched();

}  // namespace ClothesUnlockRules
