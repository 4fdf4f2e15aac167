#include "player/looks/player_graphic.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"

namespace {
/// On the wheel of a vehicle: its driver's arms, as his own eyes see them. From behind one sees all
/// of him. They turn with the wheel.
class DriverHands : public engine::Component {
 public:
  engine::Ref<engine::Object> leftHand, rightHand;
  DESCRIBE(DriverHands, engine::Component, leftHand, rightHand)
  REQUIRED(leftHand, rightHand)

  void OnCreated() override {
    vehicle_ = Owner().GetInParents<VehicleController>();
    Show(false);
  }
  void OnLateFrame() override {
    const PlayerGraphic* body = Player::Figure();
    const bool seen = vehicle_ && vehicle_->isInUse() && body && !body->Owner().Active();
    if (seen == leftHand->ActiveSelf()) return;
    Show(seen);
    if (!seen) return;
    body->DressArm(*leftHand, false);
    body->DressArm(*rightHand);
  }

 private:
  void Show(bool shown) const {
    leftHand->SetActive(shown);
    rightHand->SetActive(shown);
  }

  engine::Ref<VehicleController> vehicle_;
};
REGISTER_COMPONENT(DriverHands)
}  // namespace
