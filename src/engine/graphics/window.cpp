#include "engine/graphics/window.h"

#include <SDL2/SDL.h>
#include <dlfcn.h>

#include <cstdlib>

#include "engine/core/log.h"
#include "engine/graphics/gpu.h"

namespace engine {

namespace {
SDL_Window* window;
SDL_GLContext context;
bool invisible;                  // true if the window is drawn offscreen
int width = 1280, height = 720;  // the size of an invisible window

/// By itself Xlib ends the program at the first error, such as a missing GL driver. With this
/// handler SDL returns it as an error of its own.
void LetXlibGoOn() {
  using Handler = int (*)(void* display, void* error);
  void* xlib = dlopen("libX11.so.6", RTLD_LAZY);
  auto* setHandler = xlib ? dlsym(xlib, "XSetErrorHandler") : nullptr;
  if (setHandler)
    reinterpret_cast<Handler (*)(Handler)>(setHandler)([](void*, void*) { return 0; });
}

bool Try(const std::string& title, const char* driver) {
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, driver, SDL_HINT_OVERRIDE);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  // The window needs no depth buffer, because frames are drawn into a separate target first.
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                            height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
  context = window ? SDL_GL_CreateContext(window) : nullptr;
  if (context) return true;
  Window::Close();
  return false;
}
}  // namespace

bool Window::Open(const std::string& title, int newWidth, int newHeight, bool hidden) {
  if (window) Close();
  // Lets Mesa process the drawing calls in a thread of its own, and keeps it from printing messages
  // about that.
  setenv("mesa_glthread", "true", false);
  setenv("MESA_DEBUG", "silent", false);
  width = newWidth;
  height = newHeight;
  if (!hidden) LetXlibGoOn();
  if (!Try(title, hidden ? "offscreen" : nullptr)) {
    Log::Error("Nothing can be drawn: ", SDL_GetError());
    return false;
  }
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  invisible = driver == "offscreen" || driver == "dummy";
  // Without a display SDL renders offscreen by itself, and nobody would see the game.
  if (invisible && !hidden && !std::getenv("SDL_VIDEODRIVER")) {
    Log::Error("Nothing can be drawn: there is no display");
    Close();
    return false;
  }
  if (!invisible) SDL_GL_SetSwapInterval(1);
  ++GpuObject::window;
  Gpu::ListenForErrors();
  return true;
}

void Window::Close() {
  if (context) SDL_GL_DeleteContext(context);
  if (window) SDL_DestroyWindow(window);
  context = nullptr;
  window = nullptr;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() { return window; }
bool Window::IsVisible() { return window && !invisible; }
bool Window::IsMinimised() {
  return IsVisible() && SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}
void Window::Show() { SDL_GL_SwapWindow(window); }

int Window::Width() {
  if (window && !invisible) SDL_GetWindowSizeInPixels(window, &width, nullptr);
  return width;
}
int Window::Height() {
  if (window && !invisible) SDL_GetWindowSizeInPixels(window, nullptr, &height);
  return height;
}

float Window::Dpi() {
  constexpr float usual = 96;
  float dpi = 0;
  if (!window || invisible) return usual;
  bool known = SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dpi, nullptr, nullptr) == 0;
  return known && dpi > 0 ? dpi : usual;
}

void Window::SetSize(int newWidth, int newHeight) {
  width = std::max(newWidth, 1);
  height = std::max(newHeight, 1);
  if (window) SDL_SetWindowSize(window, width, height);
}

void Window::ShowMessage(const std::string& title, const std::string& words) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), words.c_str(), nullptr);
}

void Window::SetFullscreen(bool on) {
  if (window && !invisible) SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

}  // namespace engine
