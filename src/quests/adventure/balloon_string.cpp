#include "common/scene/camera_handle.h"
#include "engine/core/object.h"

namespace {

/// Hangs down from a balloon to whoever holds it. Seen from near, where the balloon is above the
/// picture, it would be a line that comes from nowhere: there it is rolled up.
class BalloonString : public engine::Component {
 public:
  float length = 8.5f, rolledUp = 0.8f;
  DESCRIBE(BalloonString, engine::Component, length, rolledUp)

  void OnFrame() override {
    constexpr float Near = 13, Far = 19;
    const engine::Camera* camera = CameraHandle::Main();
    if (!camera) return;
    const engine::vec3 end = Owner().Position() - engine::Up * length;
    const float away = glm::distance(camera->Owner().Position(), end);
    // Somebody who floats down is far away, and his balloon above the picture all the same.
    const engine::vec4 picture = camera->PixelArea();
    const float height = (camera->ToScreen(Owner().Position()).y - picture.y) / picture.w;
    const float seen = 1 - glm::smoothstep(0.95f, 1.05f, height);
    const float part = std::min(seen, glm::smoothstep(Near, Far, away));
    Owner().SetLocalScale({1, glm::mix(rolledUp, length, part), 1});
  }
};
REGISTER_COMPONENT(BalloonString)

}  // namespace
