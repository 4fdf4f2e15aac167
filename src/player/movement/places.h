// Searches for positions where the player can be placed. Chunks that they need are generated at
// once.
#pragma once

#include "engine/core/object.h"

namespace Dunmarl {

/// Returns `place`, or the first position above it where the player's body is clear of blocks.
engine::vec3 PlaceWithRoom(engine::vec3 place);

/// Returns `place`, or the nearest position where the player's body is clear of blocks and
/// colliders. It prefers positions with ground below, and never picks one behind a wall.
engine::vec3 PlaceToStand(engine::vec3 place, const engine::Object& player);

/// A position of the player together with a heading.
struct Standpoint {
  engine::vec3 position;  // the centre of the body
  float yaw;              // degrees
};
/// Finds the spawn point of a new world: dry, open ground near its centre, with a good view.
Standpoint FindStart();

}  // namespace Dunmarl
