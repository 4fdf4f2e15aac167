#pragma once

#include "framework/managers/manager.h"

/// Owns the picture behind all screens, and the shade over it.
class CommonUIManager : public Common::Managers::Manager {
 public:
  DESCRIBE(CommonUIManager, Manager)

  /// Each screen says when it comes to the top whether it wants them. The picture is seen in any
  /// case while there is no camera.
  void SetBackground(bool backgroundVisible, bool backgroundOverlayVisible);

  void Init() override { objectsDirty_ = true; }
  void OnGui() override;

 private:
  void Refresh(engine::Ref<engine::Object>& object, const char* name, bool visible);

  bool backgroundVisible_ = false, backgroundOverlayVisible_ = false, objectsDirty_ = false;
  engine::Ref<engine::Object> instantiatedBackground_, instantiatedBackgroundOverlay_;
};
