// What the player is told of his saved game.
#pragma once

#include "engine/core/routine.h"

namespace Notices {

/// The disk refuses. The world goes on, and nothing of it is lost yet. Who wants to leave can quit
/// all the same.
void NotSaved(bool isLeaving = false);
/// What a damaged store could not give back, once there is a screen to tell it on.
engine::Routine TellOfRepair();

}  // namespace Notices
