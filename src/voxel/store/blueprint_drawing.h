// Blueprints as people draw them, in tools/blueprints/:
//
//   # What it is.
//   W = White plaster
//   D = Oak door, turned 1
//
//   ..WWWW
//   ..WWWW
//
//   ..WDWW
//   ..WWWW
//   again 2
//
// Each letter is defined as a block's name, optionally turned by quarter turns clockwise. The
// layers follow from the ground up, each seen from above with z growing up the page; "again"
// repeats the last layer. Unturned stairs rise towards +z, beds have their heads there, and
// furniture faces -z. A full stop is an empty cell; in the lowest layer it leaves the ground as it
// is. In a city, a building's left side faces the centre.
#pragma once

#include <istream>

#include "voxel/store/blueprint_data.h"

namespace Dunmarl::BlueprintDrawing {

// Read parses a drawing into a blueprint, and Draw returns a blueprint's drawing. Both throw an
// exception that describes any error.
BlueprintData Read(std::istream& drawing);
std::string Draw(const BlueprintData& building);

}  // namespace Dunmarl::BlueprintDrawing
