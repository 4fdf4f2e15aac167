#pragma once

#include "engine/graphics/camera.h"

/// Marks the Camera on the same object as one that the player looks through.
///
///   if (engine::Camera* camera = CameraHandle::Main()) pixel = camera->ToScreen(position);
class CameraHandle : public engine::Component {
 public:
  DESCRIBE(CameraHandle, engine::Component)

  /// The newest marked camera that still exists, enabled or not. Null if there is none.
  static engine::Camera* Main();
  /// Renders the player's view without the UI into a texture. Returns null if there is no main
  /// camera or no window.
  static std::shared_ptr<engine::Texture> DrawView(int width, int height);

  void OnCreated() override;
};
