// Components for a scene whose water is one flat surface instead of water blocks.
#include "common/scene/camera_handle.h"
#include "engine/bodies/physics.h"
#include "engine/canvas/image.h"

namespace {

/// Keeps a water surface under the camera, so that it seems endless.
class WaterPlane : public engine::Component {
 public:
  float planePosY = 10.45f;
  DESCRIBE(WaterPlane, engine::Component, planePosY)

  void OnFrame() override {
    if (const engine::Camera* camera = CameraHandle::Main()) {
      const engine::vec3 above = camera->Owner().Position();
      Owner().SetPosition({above.x, planePosY, above.z});
    }
  }
};
REGISTER_COMPONENT(WaterPlane)

/// Tints the screen while an object tagged "waterTrigger" is just above this one.
class WaterBlock : public engine::Component {
 public:
  engine::Ref<engine::Image> mainCameraOverlay;  // covers the screen; its alpha is the intensity
  DESCRIBE(WaterBlock, engine::Component, mainCameraOverlay)
  REQUIRED(mainCameraOverlay)

  void OnPhysicsStep() override {
    using namespace engine;
    const auto hit =
        Physics::Ray(Owner().Position(), Up, 1, {Layer::RaycastDefault, Triggers::Included});
    if (!hit)
      mainCameraOverlay->color.a = 0;
    else if (hit->object->Tag() == "waterTrigger")
      mainCameraOverlay->color.a = 0.7f;
  }
};
REGISTER_COMPONENT(WaterBlock)

}  // namespace
