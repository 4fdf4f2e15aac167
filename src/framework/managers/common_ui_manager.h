#pragma once

#include "framework/managers/manager.h"

/// Owns the picture behind all screens, and the shade over it.
class CommonUIManager : public Common::Managers::Manager {
 public:
  DESCRIBE(CommonUIManager, Manager)

  /// Shows or hides the picture behind the screens, and the shade over it. The picture is always
  /// shown while there is no camera.
  void SetBackground(bool backgroundVisible, bool backgroundOverlayVisible);

  void Init() override { objectsDirty_ = true; }
  void OnGui() override;

 private:
  void Refresh(engine::Ref<engine::Object>& object, const char* name, bool visible);

  bool backgroundVisible_ = false, backgroundOverlayVisible_ = false, objectsDirty_ = false;
  engine::Ref<engine::Object> instantiatedBackground_, instantiatedBackgroundOverlay_;
};
