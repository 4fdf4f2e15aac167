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
    Owner().SetLocalScale({1, glm::mix(rolledUp, length, glm::smoothstep(Near, Far, away)), 1});
  }
};
REGISTER_COMPONENT(BalloonString)

}  // namespace
