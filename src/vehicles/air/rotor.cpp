#include "engine/core/clock.h"
#include "vehicles/vehicle_controller.h"

namespace {
/// On a propeller: turns while somebody drives the vehicle, and comes to rest after him.
class Rotor : public engine::Component {
 public:
  float maxRPS = 3, rpsGainPerSecond = 1.5f;  // turns a second
  engine::vec3 turnRates{0, 360, 0};          // degrees a turn, about each axis
  DESCRIBE(Rotor, engine::Component, maxRPS, rpsGainPerSecond, turnRates)

  void OnCreated() override { vehicle_ = Owner().GetInParents<VehicleController>(); }
  void OnFrame() override {
    const float seconds = engine::Clock::Delta();
    const bool turns = vehicle_ && vehicle_->isInUse();
    currentRps_ =
        std::clamp(currentRps_ + (turns ? 1.0f : -1.0f) * rpsGainPerSecond * seconds, 0.0f, maxRPS);
    if (currentRps_ == 0) return;
    turned_ = std::fmod(turned_ + currentRps_ * seconds, 1.0f);
    Owner().SetLocalAngles(turnRates * turned_);
  }

 private:
  engine::Ref<VehicleController> vehicle_;
  float currentRps_ = 0, turned_ = 0;
};
REGISTER_COMPONENT(Rotor)
}  // namespace
