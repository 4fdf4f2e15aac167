// Finds water to fish in.
#pragma once

#include <optional>

#include "engine/core/math.h"

class Boat;

namespace FishingWater {

/// Returns the boat that the player sits in or stands on, or null.
Boat* PlayersBoat();

/// Searches for a cell of open water a few blocks ahead of and below the position `body`.
std::optional<engine::vec3> Ahead(engine::vec3 body, engine::vec3 forward);

/// Returns where the fishing float should land: on the water's surface, some way from `cell`
/// towards the widest open water, but never against the direction `forward`.
engine::vec3 PlaceForFloat(engine::vec3 cell, engine::vec3 forward);

}  // namespace FishingWater
