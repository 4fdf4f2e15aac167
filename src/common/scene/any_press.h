#pragma once

/// Whether the player does anything at all, with keys, mouse or fingers.
namespace AnyPress {

/// Something went down in this frame. Keys that only change others don't count.
bool Now();
/// Something is held, or the mouse moves.
bool Busy();

}  // namespace AnyPress
