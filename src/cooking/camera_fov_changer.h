#pragma once

#include "engine/graphics/camera.h"

namespace Cooking {

/// Beside a camera: it sees the whole kitchen, whatever shape the window has.
class CameraFovChanger : public engine::Component {
 public:
  static constexpr float MAX_RATIO = 2, MIN_RATIO = 1.25f;  // width by height

  // Degrees, for the widest window and the narrowest
  float minFov = 51;
  float maxFov = 75;
  DESCRIBE(CameraFovChanger, engine::Component, minFov, maxFov)

  float FovFor(float ratio) const {
    return engine::Lerp(maxFov, minFov, (ratio - MIN_RATIO) / (MAX_RATIO - MIN_RATIO));
  }
  void OnFrame() override {
    auto& camera = *Owner().Get<engine::Camera>();
    const engine::vec4 pixels = camera.PixelArea();
    camera.fieldOfView = FovFor(pixels.z / pixels.w);
  }
};

}  // namespace Cooking
