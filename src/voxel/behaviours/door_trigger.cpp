/*
 * Registers DoorTrigger, which just stores the cell it is given.
 */
#include "voxel/behaviours/door_trigger.h"

namespace Dunmarl {

REGISTER_COMPONENT(DoorTrigger)

}  // namespace Dunmarl
