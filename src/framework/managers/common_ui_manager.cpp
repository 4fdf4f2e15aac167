/*
 * SetBackground only records what should be visible; the next OnGui applies it, so several calls
 * in between cost one refresh. The two objects are created at the first refresh, even if they are
 * to be hidden.
 */
#include "framework/managers/common_ui_manager.h"

#include "engine/core/template.h"
#include "engine/graphics/camera.h"
#include "framework/managers/canvas_manager.h"

REGISTER_COMPONENT(CommonUIManager)

void CommonUIManager::SetBackground(bool backgroundVisible, bool backgroundOverlayVisible) {
  backgroundVisible_ = backgroundVisible;
  backgroundOverlayVisible_ = backgroundOverlayVisible;
  objectsDirty_ = true;
}

void CommonUIManager::OnGui() {
  if (!objectsDirty_) return;
  objectsDirty_ = false;
  // The overlay must come first: each visible object is moved to index 0, so the background,
  // refreshed last, ends up before the overlay among the siblings.
  Refresh(instantiatedBackgroundOverlay_, "BackgroundOverlay", backgroundOverlayVisible_);
  const bool nothingBehind = !engine::FindFirst<engine::Camera>();
  Refresh(instantiatedBackground_, "Background", backgroundVisible_ || nothingBehind);
}

void CommonUIManager::Refresh(engine::Ref<engine::Object>& object, const char* name, bool visible) {
  if (!object) {
    auto& canvas = Get<Common::Managers::CanvasManager>().canvas();
    object = engine::Instantiate(std::string("UI/") + name, &canvas.Owner());
    // If the object couldn't be created, the next refresh tries again.
    if (!object) return;
  }
  object->SetActive(visible);
  if (visible) object->SetSiblingIndex(0);
}
