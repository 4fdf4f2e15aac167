#include "vehicles/road/hover_car.h"

namespace {
/// A motorbike. It turns without skidding, and leans far into the bend.
class HoverMotor : public HoverCar {
 public:
  float turnDegrees = 1.9f;  // degrees per physics step at full stick
  DESCRIBE(HoverMotor, HoverCar, turnDegrees)

  void OnStart() override { OnDriver(isInUse()); }

 protected:
  /// A parked motorbike is too narrow to stand by itself, so its body is locked upright.
  void OnDriver(bool sits) override {
    body().frozenRotation = {.x = !sits, .z = !sits};
    if (sits) return;
    Owner().SetAngles({0, Owner().Angles().y, 0});
    body().SetAngularVelocity(engine::vec3(0));
  }
  void Turn(float turnValue) override {
    const engine::quat turn = engine::FromEuler({0, turnValue * turnDegrees, 0});
    Owner().SetRotation(turn * Owner().Rotation());
    body().SetVelocity(turn * body().Velocity());
  }
  float LeanFraction() const override {
    return steering().x * std::min(GetForwardVelocity() / 8, 1.0f);
  }
};
REGISTER_COMPONENT(HoverMotor)
}  // namespace
