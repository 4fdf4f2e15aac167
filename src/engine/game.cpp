#include "engine/game.h"

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/resources.h"
#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/graphics/window.h"
#include "engine/store/store.h"

namespace engine {

bool Game::Start(const Setup& setup) {
  for (const auto& folder : setup.content)
    if (!std::filesystem::is_directory(folder)) {
      Log::Error("There is no folder ", folder);
      return false;
    }
  // Saves memory: otherwise each of the graphics driver's many threads would get a heap of its own.
  mallopt(M_ARENA_MAX, 2);
  Device::SetApplication(setup.name, setup.version);
  Device::SetDataFolder(setup.dataFolder);
  if (!Store::Open()) {
    if (!setup.hidden)
      Window::ShowMessage(setup.name, setup.name +
                                          " is running already.\nLook for its window: two at "
                                          "once would lose what you do.");
    return false;
  }
  auto fail = [&](const std::string& why) {
    // Closes the store first: SDL shows the message from a forked process, which could hang on exit
    // if the store were open.
    End();
    if (!setup.hidden) Window::ShowMessage(setup.name, why);
    return false;
  };
  if (!Window::Open(setup.name, setup.width, setup.height, setup.hidden))
    return fail(setup.name +
                " can't draw on this display.\nIt needs a graphics driver with OpenGL ES 3.0.");
  if (setup.hidden) Clock::UseSteppedTime();
  Resources::MountContent();
  for (const auto& folder : setup.content) Resources::Mount(folder);
  if (!setup.scene.empty() && Scenes::LoadNow(setup.scene)->isMissing)
    return fail("Files of " + setup.name +
                " are missing or damaged.\nInstall it again, with its folder \"content\".");
  return true;
}

void Game::Play() {
  using Steady = std::chrono::steady_clock;
  // The minimum time between two frames, in a visible and in a minimised window. Without it, a fast
  // machine would run hot on a display that doesn't limit the frame rate.
  constexpr auto MinInterval = std::chrono::milliseconds(4),
                 MinimisedInterval = std::chrono::milliseconds(100);
  // The game time advances by at most this many seconds in a frame, even if the computer was asleep
  // for hours since the last one.
  constexpr double MaxFrameSeconds = 1;
  auto last = Steady::now();
  while (!Loop::Quitting()) {
    std::this_thread::sleep_until(last + (Window::IsMinimised() ? MinimisedInterval : MinInterval));
    auto now = Steady::now();
    Loop::Frame(std::min(std::chrono::duration<double>(now - last).count(), MaxFrameSeconds));
    last = now;
  }
}

void Game::End() {
  Loop::Quit();
  Loop::Reset();
  Window::Close();
  Store::Close();
}

}  // namespace engine
