// What the player's hands do: keys, mouse, fingers and typed text, as of this frame.
//
//   if (Input::Pressed(Key::Space)) Jump();
//   Walk({Input::Horizontal(), Input::Vertical()});
//
// Positions are in pixels from the lower left corner of the window. However short a press is, it is
// seen as held for one frame at least. While somebody types into a text field, no key is held here.
#pragma once

#include <span>
#include <string>

#include "engine/core/math.h"
#include "engine/input/keys.h"

namespace engine {

class Component;

/// A finger on the screen, or the left mouse button: that is finger 0 for as long as it is held.
struct Touch {
  int finger = 0;  // never negative
  enum class Phase { Began, Moved, Stationary, Ended, Canceled } phase = Phase::Began;
  vec2 position{0};
  vec2 movement{0};  // since the last frame
  bool Over() const { return phase == Phase::Ended || phase == Phase::Canceled; }
};

/// A piece of typing. Input methods show what they compose before they commit it as text.
struct Typed {
  enum Kind { Text, Composition, Stroke } kind = Text;
  std::string text;
  Key key = Key::None;  // of a stroke, which also repeats while held
  bool shift = false, control = false;
};

namespace Input {

bool Held(Key key);
/// Went down in this frame.
bool Pressed(Key key);
/// Came up in this frame.
bool Released(Key key);

bool Held(MouseButton button);
bool Pressed(MouseButton button);
bool Released(MouseButton button);
vec2 MousePosition();
/// In pixels, y up, since the last frame; also while the mouse is caught.
vec2 MouseMovement();
/// Notches turned in this frame; y is positive away from the player.
vec2 Wheel();

/// A and D, left and right: -1, 0 or 1.
float Horizontal();
/// S and W, down and up.
float Vertical();

/// Each finger is listed from the frame it comes down in to the frame it is lifted in.
std::span<const Touch> Touches();
/// None unless the finger is listed.
const Touch* FindTouch(int finger);

/// A caught mouse is invisible and can't leave the window: its movement turns the view. It is no
/// finger meanwhile and touches nothing on the screen.
void CatchMouse(bool caught);
bool MouseCaught();

std::string Clipboard();
void SetClipboard(const std::string& text);

// Typing, for text fields

/// From now on the keyboard writes for this component, until it stops, is switched off or gone.
void StartTyping(Component& field);
void StopTyping();
bool IsTyping();
/// What was typed in this frame, in order.
std::span<const Typed> TypedNow();
/// Where the caret is, in pixels, so that input methods open their window beside it.
void ShowTypingAt(const Rect& caret);

}  // namespace Input

}  // namespace engine
