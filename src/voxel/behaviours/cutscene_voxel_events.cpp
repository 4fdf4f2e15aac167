/*
 * Registers CutsceneVoxelEvents, which adds only settings to its base class.
 */
#include "voxel/behaviours/cutscene_voxel_events.h"

namespace Dunmarl {

REGISTER_COMPONENT(CutsceneVoxelEvents)

}  // namespace Dunmarl
