#include "engine/graphics/renderer.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"

namespace {
/// Shows the inside of a vehicle, such as the cab and the driver's arms on the wheel, in the
/// first-person view only. From outside it shows the vehicle's exterior.
class VehicleInterior : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> interior;
  engine::Ref<engine::Renderer> exterior;           // optional; hidden in the first-person view
  engine::Ref<engine::Object> leftHand, rightHand;  // wear the sleeves of the player's clothes
  DESCRIBE(VehicleInterior, engine::Component, interior, exterior, leftHand, rightHand)

  void OnCreated() override {
    vehicle_ = Owner().GetInParents<VehicleController>();
    EnableInterior(false);
    ShowArms(false);
  }
  void OnLateFrame() override {
    const PlayerGraphic* body = Player::Figure();
    const bool firstPerson = vehicle_ && vehicle_->isInUse() && body && !body->Owner().Active();
    if (firstPerson) LimitArmRotation();
    ShowArms(firstPerson && !vehicle_->handsOffWheel);
    if (firstPerson == firstPerson_) return;
    EnableInterior(firstPerson);
    if (firstPerson && leftHand) body->DressArm(*leftHand, false);
    if (firstPerson && rightHand) body->DressArm(*rightHand);
  }

 private:
  /// Turns the arms only a part of the way that the steering wheel turns, which is their parent.
  void LimitArmRotation() {
    constexpr float Fraction = 0.35f;
    const engine::vec3 wheel = engine::ToEuler(Owner().Parent()->LocalRotation());
    Owner().SetLocalAngles({0, 0, (Fraction - 1) * std::remainder(wheel.z, 360.0f)});
  }
  void ShowArms(bool shown) const {
    if (leftHand) leftHand->SetActive(shown);
    if (rightHand) rightHand->SetActive(shown);
  }
  void EnableInterior(bool shown) {
    firstPerson_ = shown;
    for (const auto& object : interior)
      if (object) object->SetActive(shown);
    if (exterior) exterior->visible = !shown;
  }

  engine::Ref<VehicleController> vehicle_;
  bool firstPerson_ = false;
};
REGISTER_COMPONENT(VehicleInterior)
}  // namespace
