// Where in the world a player can be put. The chunks that are looked into are made at once.
#pragma once

#include "engine/core/object.h"

namespace Dunmarl {

/// The place itself, or the first one above it where the player's body isn't inside of blocks.
engine::vec3 PlaceWithRoom(engine::vec3 place);

/// The place itself, or the nearest where the player's body has room among blocks and things, with
/// ground below if there is any near by. Never behind a wall.
engine::vec3 PlaceToStand(engine::vec3 place, const engine::Object& player);

/// Where somebody stands, and to which side he looks.
struct Standpoint {
  engine::vec3 position;  // of the body's middle
  float yaw;              // degrees
};
/// Where a new world is first seen: dry, open ground near its middle with a fine view.
Standpoint FindStart();

}  // namespace Dunmarl
