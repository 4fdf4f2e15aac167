#include "engine/graphics/renderer.h"
#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"

namespace {
/// What its driver sees of a vehicle through his own eyes, such as the cab around him and his arms
/// on the wheel. From behind one sees the outside of it, and all of him.
class VehicleInterior : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> interior;
  engine::Ref<engine::Renderer> exterior;           // in place of that; none if both are seen
  engine::Ref<engine::Object> leftHand, rightHand;  // wear what he wears
  DESCRIBE(VehicleInterior, engine::Component, interior, exterior, leftHand, rightHand)

  void OnCreated() override {
    vehicle_ = Owner().GetInParents<VehicleController>();
    EnableInterior(false);
    ShowArms(false);
  }
  void OnLateFrame() override {
    const PlayerGraphic* body = Player::Figure();
    const bool inside = vehicle_ && vehicle_->isInUse() && body && !body->Owner().Active();
    if (inside) HoldTheWheel();
    ShowArms(inside && !vehicle_->handsOffWheel);
    if (inside == inside_) return;
    EnableInterior(inside);
    if (inside && leftHand) body->DressArm(*leftHand, false);
    if (inside && rightHand) body->DressArm(*rightHand);
  }

 private:
  /// Nobody's arms go all the way round with it.
  void HoldTheWheel() {
    constexpr float GoAlong = 0.35f;
    const engine::vec3 wheel = engine::ToEuler(Owner().Parent()->LocalRotation());
    Owner().SetLocalAngles({0, 0, (GoAlong - 1) * std::remainder(wheel.z, 360.0f)});
  }
  void ShowArms(bool shown) const {
    if (leftHand) leftHand->SetActive(shown);
    if (rightHand) rightHand->SetActive(shown);
  }
  void EnableInterior(bool inside) {
    inside_ = inside;
    for (const auto& part : interior)
      if (part) part->SetActive(inside);
    if (exterior) exterior->visible = !inside;
  }

  engine::Ref<VehicleController> vehicle_;
  bool inside_ = false;
};
REGISTER_COMPONENT(VehicleInterior)
}  // namespace
