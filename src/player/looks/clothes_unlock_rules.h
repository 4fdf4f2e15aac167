#pragma once

#include "player/looks/body_part.h"

namespace ClothesUnlockRules {

/// Videos or coins, whichever opens clothes, that the player lacks the piece for.
int Needed(BodyPart part, int skinId);
/// Videos still to be watched until a skin may be worn: 0 or less if it may be.
int AdsNeededForItem(int skinId);
void OnVideoWatched();

}  // namespace ClothesUnlockRules
