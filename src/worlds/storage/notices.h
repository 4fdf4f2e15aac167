// Popups about trouble with the saved game.
#pragma once

#include "engine/core/routine.h"

namespace Notices {

/// Tells the player that saving failed, and that nothing is lost while the game runs. With
/// `isLeaving`, the popup also offers to quit anyway.
void NotSaved(bool isLeaving = false);
/// Waits for the title or the play screen, then tells the player that the saved game was repaired
/// and what may be missing.
engine::Routine ReportRepair();

}  // namespace Notices
