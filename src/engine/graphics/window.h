// The window: there is one, and it may be invisible.
#pragma once

#include <string>

#include "engine/core/math.h"

namespace engine::Window {

/// Opens it with its drawing context. Without a display (or with `hidden`) everything is drawn the
/// same, to be read back. False, with a message, if nothing can be drawn at all.
bool Open(const std::string& title, int width = 1280, int height = 720, bool hidden = false);
void Close();
bool IsOpen();
/// There is a display, and the player sees it.
bool IsVisible();
/// In pixels. While it is closed, the size that it would have.
int Width();
int Height();
/// Dots per inch of its display.
float Dpi();
void SetSize(int width, int height);
void SetFullscreen(bool on);

/// Shows a message of the desktop's own and waits until it is read; for when there is no window.
/// Without a display nothing happens.
void ShowMessage(const std::string& title, const std::string& words);

/// Puts the finished picture before the player's eyes. The engine does it at the end of the frame.
void Show();

}  // namespace engine::Window
