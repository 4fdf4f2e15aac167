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
  float from = 14, to = 90;  // units from the eyes
  DESCRIBE(DistantMark, engine::Component, mark, from, to)
  REQUIRED(mark)

  void OnCreated() override {
    rest_ = mark->LocalPosition();
    mark->SetActive(false);
  }
  void OnFrame() override {
    const auto* camera = CameraHandle::Main();
    const auto* health = Owner().Get<Health>();
    const float away =
        camera ? glm::distance(camera->Owner().Position(), Owner().Position()) : INFINITY;
    const bool seen = away > from && away < to && !(health && health->IsDead()) &&
                      Combat::PlayersVehicle() != &Owner();
    if (mark->ActiveSelf() != seen) mark->SetActive(seen);
    if (!seen) return;
    constexpr float Usual = 13, Bobs = 0.2f, Turns = 90;  // units; units; degrees a second
    const float size = std::max(away / Usual, 1.0f),
                time = float(std::fmod(engine::Clock::Time(), 40));
    mark->SetLocalScale(engine::vec3(size));
    mark->SetLocalPosition(rest_ + engine::Up * (size - 1 + Bobs * std::sin(time * 3.14159f)));
    mark->SetLocalAngles({0, Turns * time, 0});
  }

 private:
  engine::vec3 rest_{0};
};
REGISTER_COMPONENT(DistantMark)
}  // namespace
