// Feeds keyboard, mouse and touch events into the input system. The window calls these functions,
// and tests and walkthroughs call them to simulate a player:
//
//   Devices::Touch(0, {640, 360});
//   Frame();
//   Devices::Lift(0);
//
// Events are processed in order at the start of the next frame. An event that would undo a press
// within the same frame is held back until the frame after.
#pragma once

#include <string>

#include "engine/core/math.h"
#include "engine/input/keys.h"

namespace engine::Devices {

/// Reports that a key went down. For a key that is down already it counts as key repeat, which only
/// text fields notice.
void Press(Key key);
void Release(Key key);

void Press(MouseButton button);
void Release(MouseButton button);
void MoveMouse(vec2 position);
/// Reports relative mouse movement, in pixels with y up, as while the cursor is captured.
void TurnMouse(vec2 movement);
void TurnWheel(vec2 notches);

/// A finger comes down, or moves if it is down already. Finger 0 is the mouse with its left button.
void Touch(int finger, vec2 position);
void Lift(int finger);

void Type(const std::string& text);
/// Sets the text that an input method is composing; an empty text cancels the composition.
void Compose(const std::string& text);

/// Reports that the window gained or lost the focus. Losing it releases all keys and pauses the
/// game.
void Focus(bool focused);
/// Reports that the player has closed the window.
void Close();

/// Replaces the letters of the player's keyboard layout: `letters` are the labels of the keys that
/// have the letters A to Z on a US keyboard.
void LabelKeys(const std::string& letters);

}  // namespace engine::Devices
