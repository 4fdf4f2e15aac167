// The state of keyboard, mouse, touches and text input in the current frame.
//
//   if (Input::Pressed(Key::Space)) Jump();
//   Walk({Input::Horizontal(), Input::Vertical()});
//
// Positions are in pixels from the lower left corner of the window. Even the shortest press counts
// as held for one frame. While a text field has the focus, no key is reported as held.
#pragma once

#include <span>
#include <string>

#include "engine/core/math.h"
#include "engine/input/keys.h"

namespace engine {

class Component;

/// A finger on the screen, or the left mouse button: that is finger 0 for as long as it is held.
struct Touch {
  int finger = 0;  // the id of the finger; never negative
  enum class Phase { Began, Moved, Stationary, Ended, Canceled } phase = Phase::Began;
  vec2 position{0};
  vec2 movement{0};  // the finger's movement in pixels since the last frame
  bool Over() const { return phase == Phase::Ended || phase == Phase::Canceled; }
};

/// One text input event: committed text, text that an input method is still composing, or a key
/// stroke.
struct Typed {
  enum Kind { Text, Composition, Stroke } kind = Text;
  std::string text;
  Key key = Key::None;  // the key of a Stroke; it repeats while the key is held
  bool shift = false, control = false;
};

namespace Input {

bool Held(Key key);
/// True in the frame in which the key went down.
bool Pressed(Key key);
/// True in the frame in which the key was released.
bool Released(Key key);

bool Held(MouseButton button);
bool Pressed(MouseButton button);
bool Released(MouseButton button);
vec2 MousePosition();
/// The mouse movement since the last frame, in pixels with y up. It also works while the cursor is
/// captured.
vec2 MouseMovement();
/// The wheel notches turned in this frame; y is positive away from the player.
vec2 Wheel();

/// The horizontal axis: -1 for A or the left arrow, 1 for D or the right arrow, else 0.
float Horizontal();
/// The vertical axis: -1 for S or the down arrow, 1 for W or the up arrow, else 0.
float Vertical();

/// The fingers on the screen, each from the frame it comes down in to the frame it is lifted in.
/// The left mouse button counts as finger 0.
std::span<const Touch> Touches();
/// Returns the entry of Touches() with the id `finger`; null if there is none.
const Touch* FindTouch(int finger);

/// Says that the player sees something else from now on, such as another screen. For half a second,
/// what he presses may still be meant for what he saw before, and counts only as held, not as
/// pressed: anything if the view has changed by itself, or else a repetition of his last press, as
/// in a double click. If he holds it on for longer, it counts as pressed then.
void ViewChanged();

/// Captures the cursor for mouse look: it is hidden and can't leave the window. Meanwhile the mouse
/// doesn't count as finger 0 and clicks no widgets.
void CaptureMouse(bool captured);
bool MouseCaptured();

/// Returns a text that names keys by their letters on a US keyboard, such as "W and S drive", with
/// the letters on the player's keyboard instead. It takes every capital letter that stands alone
/// for a key.
std::string NameKeys(std::string text);

std::string Clipboard();
void SetClipboard(const std::string& text);

// Text input, for text fields

/// Gives the keyboard focus to this component, until StopTyping is called or the component is
/// disabled or destroyed.
void StartTyping(Component& field);
void StopTyping();
bool IsTyping();
/// Returns the characters that were typed in this frame, in order.
std::span<const Typed> TypedNow();
/// Reports the caret's rectangle in pixels, so that input methods open their window beside it.
void ShowTypingAt(const Rect& caret);

}  // namespace Input

}  // namespace engine
