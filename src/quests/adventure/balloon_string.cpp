#include "common/scene/camera_handle.h"
#include "engine/core/object.h"

namespace {

/// The string of a balloon, down to the person who holds it. If the player is so near that the
/// balloon is above the visible area, the string is shortened, or it would seem to hang from
/// nothing.
class BalloonString : public engine::Component {
 public:
  float length = 8.5f, rolledUp = 0.8f;  // the full and the shortened length, in units
  DESCRIBE(BalloonString, engine::Component, length, rolledUp)

  void OnFrame() override {
    // The string is shortened while the camera is within Near units of the person, and reaches its
    // full length when the camera is Far units away.
    constexpr float Near = 13, Far = 19;
    const engine::Camera* camera = CameraHandle::Main();
    if (!camera) return;
    const engine::vec3 end = Owner().Position() - engine::Up * length;
    const float distance = glm::distance(camera->Owner().Position(), end);
    // A person who is still floating down is far away, but the balloon can be above the visible
    // area.
    const engine::vec4 viewport = camera->PixelArea();
    const float height = (camera->ToScreen(Owner().Position()).y - viewport.y) / viewport.w;
    const float visibility = 1 - glm::smoothstep(0.95f, 1.05f, height);
    const float fraction = std::min(visibility, glm::smoothstep(Near, Far, distance));
    Owner().SetLocalScale({1, glm::mix(rolledUp, length, fraction), 1});
  }
};
REGISTER_COMPONENT(BalloonString)

}  // namespace
