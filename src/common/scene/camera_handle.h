#pragma once

#include "engine/graphics/camera.h"

/// Marks the camera beside it as one the player looks through.
///
///   if (engine::Camera* camera = CameraHandle::Main()) pixel = camera->ToScreen(place);
class CameraHandle : public engine::Component {
 public:
  DESCRIBE(CameraHandle, engine::Component)

  /// The newest marked camera that still exists, switched on or not; none if there is none.
  static engine::Camera* Main();
  /// What the player sees, without the interface, drawn now at another size. None without a window.
  static std::shared_ptr<engine::Texture> DrawView(int width, int height);

  void OnCreated() override;
};
