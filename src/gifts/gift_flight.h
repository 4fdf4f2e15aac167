#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/area.h"
#include "engine/graphics/sprite.h"

/// Something that the player was just given.
struct Gift {
  enum Place { Hand, Purse };
  std::shared_ptr<engine::Sprite> picture;
  Place place = Hand;  // where it belongs on the screen
};
using Gifts = std::vector<Gift>;

/// Lets the gifts rise out of an area and fly to their places, above all screens. Only some are
/// shown of very many, and none without a picture.
void ShowGifts(Gifts gifts, const engine::Area& from);
