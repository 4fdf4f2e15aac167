// Keyboard keys and mouse buttons.
#pragma once

#include "engine/core/describe.h"

namespace engine {

/// Keys are physical positions named after a US keyboard, so W A S D lie together in every layout.
/// The numbers are the scan codes that keyboards report.
// clang-format off
enum class Key {
  None = 0,
  A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
  Enter, Escape, Backspace, Tab, Space,
  Minus, Equals, LeftBracket, RightBracket, Backslash,
  Semicolon = 51, Quote, Backquote, Comma, Period, Slash, CapsLock,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Insert = 73, Home, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
  KeypadDivide = 84, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
  Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, Keypad0,
  LeftControl = 224, LeftShift, LeftAlt, LeftSuper, RightControl, RightShift, RightAlt, RightSuper
};
// clang-format on
DESCRIBE_ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y,
              Z, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
              Enter, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket,
              Backslash, Semicolon, Quote, Backquote, Comma, Period, Slash, CapsLock, F1, F2, F3,
              F4, F5, F6, F7, F8, F9, F10, F11, F12, Insert, Home, PageUp, Delete, End, PageDown,
              Right, Left, Down, Up, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus,
              KeypadEnter, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8,
              Keypad9, Keypad0, LeftControl, LeftShift, LeftAlt, LeftSuper, RightControl,
              RightShift, RightAlt, RightSuper)

enum class MouseButton { Left, Right, Middle };
DESCRIBE_ENUM(MouseButton, Left, Right, Middle)

}  // namespace engine
