// How monsters find the player. His scent spreads from his feet over the land: round houses, over
// steps and through open gaps, and only where there is no other way through walls, the fewest
// first. All hunters share it, and it spreads no farther than somebody asks.
//
//   if (auto way = Scent::Follow(mob.groundPosition())) navigator.GoTowards(way->next);
#pragma once

#include <optional>

#include "engine/core/math.h"

namespace Scent {

constexpr int Reach = 28;  // cells to each side of the player

struct Way {
  engine::vec3 next;  // straight on from here, at the height of its ground
  int walls = 0;      // that are still between: 0 means that one can walk there
};
/// From there to the player. None if he is out of reach or not there, or the scent hasn't come so
/// far yet: it takes its time.
std::optional<Way> Follow(engine::vec3 feet);

}  // namespace Scent
