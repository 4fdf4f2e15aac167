/*
 * Looks up the main canvas on first use and remembers it.
 */
#include "framework/managers/canvas_manager.h"

#include "common/scene/game_canvas_root.h"

namespace Common::Managers {

REGISTER_COMPONENT(CanvasManager)

engine::Canvas& CanvasManager::canvas() {
  // Each step runs only if those before it found nothing, so the canvas of GameCanvasRoot takes
  // precedence over others in the scenes.
  if (!mainCanvas_) mainCanvas_ = GameCanvasRoot::Canvas();
  if (!mainCanvas_) mainCanvas_ = engine::FindFirst<engine::Canvas>();
  if (!mainCanvas_) mainCanvas_ = engine::CreateObject("Canvas").Add<engine::Canvas>();
  return *mainCanvas_;
}

}  // namespace Common::Managers
