#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/area.h"
#include "engine/graphics/sprite.h"

/// The picture of a reward that the player has just received.
struct Gift {
  enum Place { Hand, Purse };
  std::shared_ptr<engine::Sprite> picture;
  Place place = Hand;  // where the picture flies: to the held block or to the coin counter
};
using Gifts = std::vector<Gift>;

/// Plays the animation in which the pictures rise out of `from` and fly to their places, above all
/// screens. It shows at most eight gifts, and skips those without a picture.
void ShowGifts(Gifts gifts, const engine::Area& from);
