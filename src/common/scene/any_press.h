#pragma once

/// Whether the player does anything at all, with keys, mouse or fingers.
namespace AnyPress {

/// True if a key, button or finger went down in this frame. Modifier keys don't count.
bool Now();
/// True while anything is held, or the mouse moves.
bool Busy();

}  // namespace AnyPress
