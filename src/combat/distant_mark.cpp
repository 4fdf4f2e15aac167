#include "combat/strike.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"

namespace {
/// Shows a marker above a vehicle while it is far from the camera. The marker grows with the
/// distance.
class DistantMark : public engine::Component {
 public:
  engine::Ref<engine::Object> mark;
  float from = 14, to = 90;  // the distances from the camera between which it shows, in units
  DESCRIBE(DistantMark, engine::Component, mark, from, to)
  REQUIRED(mark)

  void OnCreated() override {
    restPosition_ = mark->LocalPosition();
    mark->SetActive(false);
  }
  void OnFrame() override {
    const auto* camera = CameraHandle::Main();
    const auto* health = Owner().Get<Health>();
    const float distance =
        camera ? glm::distance(camera->Owner().Position(), Owner().Position()) : INFINITY;
    const bool shown = distance > from && distance < to && !(health && health->IsDead()) &&
                       Combat::PlayersVehicle() != &Owner();
    if (mark->ActiveSelf() != shown) mark->SetActive(shown);
    if (!shown) return;
    // The marker grows when the camera is more than GrowsFrom units away. It bobs up and down by
    // BobHeight units.
    constexpr float GrowsFrom = 13, BobHeight = 0.2f;
    constexpr float SpinSpeed = 90;  // degrees a second that the marker turns
    const float size = std::max(distance / GrowsFrom, 1.0f),
                time = float(std::fmod(engine::Clock::Time(), 40));
    mark->SetLocalScale(engine::vec3(size));
    mark->SetLocalPosition(restPosition_ +
                           engine::Up * (size - 1 + BobHeight * std::sin(time * 3.14159f)));
    mark->SetLocalAngles({0, SpinSpeed * time, 0});
  }

 private:
  engine::vec3 restPosition_{0};
};
REGISTER_COMPONENT(DistantMark)
}  // namespace
