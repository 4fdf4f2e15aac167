#include "engine/core/clock.h"
#include "player/input/mouse_look_controller.h"
#include "player/player.h"
#include "vehicles/vehicle_controller.h"

namespace {
/// A gun that stands in one place: the steering keys only turn it. Its weapons are components of
/// the same object.
class Cannon : public VehicleController {
 public:
  float rotationSpeed = 45;  // degrees a second
  DESCRIBE(Cannon, VehicleController, rotationSpeed)

 protected:
  void Drive() override {
    const float turn = steering().x * rotationSpeed * engine::Clock::PhysicsDelta();
    if (turn == 0) return;
    Owner().SetAngles({0, Owner().Angles().y + turn, 0});
    if (auto* look = Player::get()->Owner().GetInChildren<GameUI::MouseLookController>())
      look->Turn({turn, 0});
  }
};
REGISTER_COMPONENT(Cannon)
}  // namespace
