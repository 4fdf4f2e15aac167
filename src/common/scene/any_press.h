#pragma once

/// Whether the player does anything at all, with keys, mouse or fingers.
namespace AnyPress {

/// True if a key, the left or right mouse button or a finger went down in this frame. Modifier keys
/// don't count.
bool Now();
/// True while a key, the left or right mouse button or a finger is down, or the mouse or its wheel
/// moves.
bool Busy();

}  // namespace AnyPress
