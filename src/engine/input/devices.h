// What keyboard, mouse and screen report. The window's events come in here; tests and the
// walkthrough make the very same ones without a window:
//
//   Devices::Touch(0, {640, 360});
//   Frame();
//   Devices::Lift(0);
//
// Reports are read at the start of the next frame, in order. What would undo a press within one
// frame waits for the frame after.
#pragma once

#include <string>

#include "engine/core/math.h"
#include "engine/input/keys.h"

namespace engine::Devices {

/// Pressing a key that is down already repeats it, which only typing notices.
void Press(Key key);
void Release(Key key);

void Press(MouseButton button);
void Release(MouseButton button);
void MoveMouse(vec2 position);
/// Movement without a place, as a caught mouse makes it.
void TurnMouse(vec2 movement);
void TurnWheel(vec2 notches);

/// A finger comes down, or moves if it is down already. Finger 0 is the mouse with its left button.
void Touch(int finger, vec2 position);
void Lift(int finger);

void Type(const std::string& text);
/// What an input method shows before it commits; empty when it gives up.
void Compose(const std::string& text);

/// The window got or lost the focus: the latter lets go of everything and pauses the game.
void Focus(bool focused);
/// The player closes the window.
void Close();

}  // namespace engine::Devices
