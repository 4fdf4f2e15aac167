// Searches for positions where the player can be placed. Chunks that they need are generated at
// once.
#pragma once

#include "engine/core/object.h"

namespace Dunmarl {

/// Returns `position`, or the first position above it where the player's body is clear of blocks.
engine::vec3 PlaceWithRoom(engine::vec3 position);

/// Returns `position` if the player's body is clear of blocks and colliders there, or else a free
/// position nearby that isn't behind a wall, preferably on the ground. Failing that, it returns the
/// result of PlaceWithRoom.
engine::vec3 PlaceToStand(engine::vec3 position, const engine::Object& player);

/// Returns a position high above the ground that is nearest to `position`. Somebody who fell out of
/// the world comes down from there, and not into the shaft through which he fell. The ground there
/// is `width` cells wide.
engine::vec3 PlaceToComeDown(engine::vec3 position, int width);

/// A position of the player together with a heading.
struct Standpoint {
  engine::vec3 position;  // the centre of the player's body
  float yaw;              // the player's heading in degrees
};
/// Finds the spawn point of a new world: dry, open ground with a good view, usually near its
/// centre. Failing that, it uses the ground at the world's default start position.
Standpoint FindStart();

}  // namespace Dunmarl
