#include "engine/core/clock.h"
#include "engine/core/object.h"

namespace {
/// Flies its object straight forward, even while the game is paused, and destroys it at the end of
/// its flight.
class SpecialDragonMovement : public engine::Component {
 public:
  float speed = 60;     // units a second
  float endsAt = -160;  // the world x coordinate at which the object is destroyed
  DESCRIBE(SpecialDragonMovement, engine::Component, speed, endsAt)

  void OnFrame() override {
    Owner().SetPosition(Owner().Position() +
                        Owner().Forward() * speed * engine::Clock::UnscaledDelta());
    if (Owner().Position().x <= endsAt) engine::Destroy(&Owner());
  }
};
REGISTER_COMPONENT(SpecialDragonMovement)
}  // namespace
