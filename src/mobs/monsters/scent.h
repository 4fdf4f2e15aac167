// Pathfinding towards the player. One search, the "scent", spreads outwards from his feet: around
// houses, over steps and through gaps. It crosses walls only if no other path exists, and as
// few as possible. Paths to a player who is too deep in the ground end above him. All monsters
// share it, and it spreads only as far as they ask.
//
//   if (auto path = Scent::Follow(mob.groundPosition())) navigator.SetDestination(path->next);
#pragma once

#include <optional>

#include "engine/core/math.h"

namespace Scent {

constexpr int Reach = 28;  // the radius around the player that pathfinding covers, in cells

struct Path {
  engine::vec3 next;  // the next waypoint; it may lie inside a wall that the path crosses
  int walls = 0;      // the layers of wall that the rest of the path crosses; 0 if it can be walked
};
/// The next step from `feet` towards the player. Returns none if he is absent or beyond Reach, or
/// if the search, which runs over several physics steps, hasn't got that far yet.
std::optional<Path> Follow(engine::vec3 feet);

}  // namespace Scent
