#pragma once

#include "engine/graphics/camera.h"

namespace Cooking {

/// Adjusts the field of view of the Camera on the same object, so that the whole kitchen is visible
/// at any aspect ratio.
class CameraFovChanger : public engine::Component {
 public:
  static constexpr float MAX_RATIO = 2, MIN_RATIO = 1.25f;  // aspect ratios, width / height

  // The vertical field of view in degrees: minFov is used at MAX_RATIO, maxFov at MIN_RATIO.
  float minFov = 51;
  float maxFov = 75;
  DESCRIBE(CameraFovChanger, engine::Component, minFov, maxFov)

  /// Windows narrower than MIN_RATIO show the same width of the kitchen, and more above and below.
  float FovFor(float ratio) const {
    const float fov = engine::Lerp(maxFov, minFov, (ratio - MIN_RATIO) / (MAX_RATIO - MIN_RATIO));
    const float halfHeight = std::tan(glm::radians(fov) / 2) * std::max(MIN_RATIO / ratio, 1.0f);
    return glm::degrees(2 * std::atan(halfHeight));
  }
  void OnFrame() override {
    auto& camera = *Owner().Get<engine::Camera>();
    const engine::vec4 pixels = camera.PixelArea();
    camera.fieldOfView = FovFor(pixels.z / pixels.w);
  }
};

}  // namespace Cooking
