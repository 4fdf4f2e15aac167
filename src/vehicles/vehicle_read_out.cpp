/*
 * Feeds the HUD while the player drives: a speed and hit point display, and buttons that change
 * their icon. Both components ask for the driven vehicle again on each call and store no pointer
 * to it. Getting out or changing vehicles therefore needs no extra handling here.
 */
#include "combat/health.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/config/translations_manager.h"
#include "screens/play/hud_element.h"
#include "vehicles/rails/train_mountable.h"

namespace {
/// Shows the speed and the hit points of the vehicle that the player drives.
class VehicleReadOut : public States::HudElement {
 public:
  engine::Ref<engine::Text> speed;
  engine::Ref<engine::Image> health;
  DESCRIBE(VehicleReadOut, HudElement, speed, health)
  REQUIRED(speed, health)

  bool Wanted() const override {
    const auto* vehicle = VehicleController::Driven();
    return vehicle && !vehicle->body().frozenPosition.x;  // a cannon has no speed
  }
  void OnGui() override {
    const auto* vehicle = VehicleController::Driven();
    if (!vehicle) return;
    constexpr float ToKilometresAnHour = 3.6f;
    // The length includes sideways and vertical motion and has no sign, so reversing at 10 units a
    // second gives 36 too.
    const float now = glm::length(vehicle->body().Velocity()) * ToKilometresAnHour;
    // Each call closes a fifth of the gap: from 0 towards 36, the text reads 7, then 13.
    shown_ += (now - shown_) * 0.2f;
    speed->text = std::to_string(engine::RoundToInt(shown_)) + " km/h";
    const auto* hitPoints = vehicle->Owner().Get<Health>();
    // A vehicle without Health counts as full, which hides the bar below.
    const float left = hitPoints ? hitPoints->hp() / hitPoints->maxHp : 1;
    health->fillAmount = left;
    health->Owner().Parent()->SetActive(left < 1);
  }

 private:
  float shown_ = 0;
};
REGISTER_COMPONENT(VehicleReadOut)

/// Gives a button of the HUD another icon while the player drives and it does something else.
class IconWhileDriving : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  std::shared_ptr<engine::Sprite> sprite;
  // With both set, the vehicle must meet both conditions; with neither, any driven vehicle will
  // do.
  bool onlyInTrains = false, onlyWithHitPoints = false;
  DESCRIBE(IconWhileDriving, engine::Component, icon, sprite, onlyInTrains, onlyWithHitPoints)
  REQUIRED(icon, sprite)

  void OnCreated() override { usual_ = icon->sprite; }
  void OnGui() override {
    const auto* vehicle = VehicleController::Driven();
    const bool shown = vehicle && (!onlyInTrains || engine::As<TrainMountable>(vehicle)) &&
                       (!onlyWithHitPoints || vehicle->Owner().Get<Health>());
    // Written on each call, so a sprite that other code sets after OnCreated is replaced.
    icon->sprite = shown ? sprite : usual_;
  }

 private:
  std::shared_ptr<engine::Sprite> usual_;
};
REGISTER_COMPONENT(IconWhileDriving)
}  // namespace
