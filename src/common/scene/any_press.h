#pragma once

#include "engine/core/routine.h"

/// Tells whether the player uses the keyboard, the mouse or the touch screen.
namespace AnyPress {

/// True if a key, the left or right mouse button or a finger went down in this frame. Modifier keys
/// don't count.
bool Now();
/// True while a key, the left or right mouse button or a finger is down, or the mouse or its wheel
/// moves.
bool Busy();
/// Waits until no mouse button and no finger has been down for half a second, but no longer than
/// `atMost` seconds.
engine::Routine Pause(double atMost = 2);

}  // namespace AnyPress
