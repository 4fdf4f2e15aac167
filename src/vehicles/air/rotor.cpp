#include "engine/core/clock.h"
#include "engine/graphics/renderer.h"
#include "vehicles/vehicle_controller.h"

namespace {
/// Spins a propeller while the vehicle is driven, and lets it run down afterwards.
class Rotor : public engine::Component {
 public:
  float maxRPS = 3, rpsGainPerSecond = 1.5f;  // turns a second
  engine::vec3 turnRates{0, 360, 0};          // degrees a turn, about each axis
  engine::Ref<engine::Renderer> fade;         // the disc that shows the blurred blades
  float minAlpha = 0.12f, maxAlpha = 0.3f;    // the range in which the disc's opacity flickers
  DESCRIBE(Rotor, engine::Component, maxRPS, rpsGainPerSecond, turnRates, fade, minAlpha, maxAlpha)

  void OnCreated() override {
    vehicle_ = Owner().GetInParents<VehicleController>();
    if (fade) {
      fade->OwnMaterial();
      blur_ = fade->materials.front();
    }
    ShowDisc();
  }
  void OnFrame() override {
    const float seconds = engine::Clock::Delta();
    const bool turns = vehicle_ && vehicle_->isInUse();
    const float before = std::exchange(
        currentRps_, std::clamp(currentRps_ + (turns ? 1.0f : -1.0f) * rpsGainPerSecond * seconds,
                                0.0f, maxRPS));
    if (currentRps_ == 0 && before == 0) return;
    turned_ = std::fmod(turned_ + currentRps_ * seconds, 1.0f);
    Owner().SetLocalAngles(turnRates * turned_);
    ShowDisc();
  }

 private:
  void ShowDisc() const {
    constexpr float FlickerRate = 40;  // radians a turn
    if (!fade) return;
    const float speed = currentRps_ / maxRPS;
    fade->visible = speed > 0.3f;
    if (!fade->visible) return;
    const float flicker = std::abs(std::sin(turned_ * FlickerRate));
    blur_->color.a = speed * std::lerp(minAlpha, maxAlpha, flicker);
  }

  engine::Ref<VehicleController> vehicle_;
  /// The disc's own material. While the vehicle is red from a hit, the disc shows a copy of it.
  std::shared_ptr<engine::Material> blur_;
  float currentRps_ = 0, turned_ = 0;  // turns a second; the fraction of the present turn
};
REGISTER_COMPONENT(Rotor)
}  // namespace
