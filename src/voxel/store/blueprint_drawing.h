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
// A letter is a block by its name, turned so many quarters clockwise. Layers follow from the ground
// up, each seen from above with z growing upwards: without a turn, stairs rise and beds have their
// heads that way, and furniture looks the other way; "again" repeats the last one. A point is
// empty; in the lowest layer, the ground stays there. In cities the left side looks to the middle.
#pragma once

#include <istream>

#include "voxel/store/blueprint_data.h"

namespace Dunmarl::BlueprintDrawing {

// Both throw what is wrong.
BlueprintData Read(std::istream& drawing);
std::string Draw(const BlueprintData& building);

}  // namespace Dunmarl::BlueprintDrawing
