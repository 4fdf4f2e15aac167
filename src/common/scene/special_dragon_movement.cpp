#include "engine/core/clock.h"
#include "engine/core/object.h"

namespace {
/// Passes by once: flies straight ahead, also while time stands still, and is gone when it comes to
/// that place.
class SpecialDragonMovement : public engine::Component {
 public:
  float speed = 60;     // units a second
  float endsAt = -160;  // x, in the world
  DESCRIBE(SpecialDragonMovement, engine::Component, speed, endsAt)

  void OnFrame() override {
    Owner().SetPosition(Owner().Position() +
                        Owner().Forward() * speed * engine::Clock::UnscaledDelta());
    if (Owner().Position().x <= endsAt) engine::Destroy(&Owner());
  }
};
REGISTER_COMPONENT(SpecialDragonMovement)
}  // namespace
