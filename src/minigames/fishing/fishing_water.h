// Where the player could throw a line.
#pragma once

#include <optional>

#include "engine/core/math.h"

class Boat;

namespace FishingWater {

/// The one that he sits in or stands on; none on land.
Boat* PlayersBoat();

/// A cell of open water before somebody's body, a little below it.
std::optional<engine::vec3> Ahead(engine::vec3 body, engine::vec3 forward);

/// On the surface, some way out from that cell to where the water is widest. With none to prefer it
/// is in the direction of `forward`.
engine::vec3 PlaceForFloat(engine::vec3 cell, engine::vec3 forward);

}  // namespace FishingWater
