#pragma once

#include "player/looks/body_part.h"

namespace ClothesUnlockRules {

/// How many videos or coins (the settings say which) it still takes to unlock this body part of a
/// skin; 0 or less if it is unlocked.
int Needed(BodyPart part, int skinId);
/// How many more videos unlock a skin; 0 or less if it is unlocked.
int AdsNeededForItem(int skinId);
void OnVideoWatched();

}  // namespace ClothesUnlockRules
