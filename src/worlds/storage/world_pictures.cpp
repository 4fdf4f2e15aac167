// The members of SavedWorldManager that take the thumbnails of worlds.
#include <chrono>
#include <future>

#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/window.h"
#include "screens/play/play.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/vfs/file_webgl.h"

namespace {

/// Draws the player's view at a third of the window's width and height. Returns null if there is no
/// window.
std::shared_ptr<engine::Texture> DrawThumbnail() {
  auto third = [](int pixels) { return engine::RoundToInt(float(pixels) * 0.33f); };
  return CameraHandle::DrawView(third(engine::Window::Width()), third(engine::Window::Height()));
}

}  // namespace

void SavedWorldManager::CheckIfMakeScreenShoot() {
  screenshot_.Stop();
  screenshot_ = StartRoutine(MakeScreenshot());
}

engine::Routine SavedWorldManager::MakeScreenshot() {
  co_await engine::Seconds(5);
  while (engine::Clock::Scale() == 0 || !States::IsPlaying()) co_await engine::Seconds(0.1);
  auto world = GetLoadedWorld();
  auto picture = world ? DrawThumbnail() : nullptr;
  if (!picture) co_return;
  // Encoding is slow, so it runs in the background.
  auto png = std::async(std::launch::async, [picture] { return picture->ToPng(); });
  while (png.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
    co_await engine::NextFrame();
  if (!GetWorldById(world->uniqueId)) co_return;  // the world was deleted meanwhile
  StoreThumbnail(*world, png.get());
}

void SavedWorldManager::TakeThumbnail() {
  auto world = GetLoadedWorld();
  auto picture = world ? DrawThumbnail() : nullptr;
  if (picture) StoreThumbnail(*world, picture->ToPng());
}

void SavedWorldManager::StoreThumbnail(WorldData& world, const std::string& png) {
  Harrowfs::FileWebGL::WriteAllBytes(world.GetImagePath(), png);
  world.screenWasMade = true;
  SaveToPrefs();
}
