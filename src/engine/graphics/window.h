// The window: there is one, and it may be invisible.
#pragma once

#include <string>

#include "engine/core/math.h"

namespace engine::Window {

/// Opens the window with its GL context. With `hidden` it renders offscreen, and needs no display.
/// Logs the reason and returns false if there is no display or no way to render.
bool Open(const std::string& title, int width = 1280, int height = 720, bool hidden = false);
void Close();
bool IsOpen();
/// True if the window is on a display, and false if it renders offscreen.
bool IsVisible();
/// True while the player can't see the window, because it is minimised or hidden.
bool IsMinimised();
/// The window's width in pixels. While the window is closed, it is the last width that it had or
/// was given; 1280 at first.
int Width();
int Height();
/// The dots per inch of the window's display; 96 if that is unknown.
float Dpi();
void SetSize(int width, int height);
void SetFullscreen(bool on);

/// Shows a system message box and blocks until it is closed. It needs no game window, and does
/// nothing without a display.
void ShowMessage(const std::string& title, const std::string& words);

/// Presents the finished frame. The engine calls it at the end of each frame.
void Show();

}  // namespace engine::Window
