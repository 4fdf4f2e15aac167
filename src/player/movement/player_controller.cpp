#include "player/movement/player_controller.h"

#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"

using Common::Claim;

REGISTER_COMPONENT(PlayerController)

void PlayerController::EnablePlayerVehicleScripts(bool enable) {
  engine::Object& player = Owner();
  auto* look = player.GetInChildren<GameUI::MouseLookController>();
  auto* motor = player.Get<Dunmarl::CapsuleMotor>();
  auto* graphic = player.GetInChildren<PlayerGraphic>(engine::Search::All);
  look_ = look && !enable ? Claim(look->resting) : Claim();
  body_ = motor && !enable ? Claim(motor->carried) : Claim();
  hidden_ = graphic && !enable ? Claim(graphic->hidden) : Claim();
  if (look) look->Owner().SetLocalRotation(engine::NoTurn);
  if (auto* movement = player.Get<Dunmarl::PlayerMovement>()) movement->SetEnabled(enable);
}

void PlayerController::LeaveVehicle() {
  auto* vehicle = isInVehicle ? Owner().GetInParents<DrivenVehicle>() : nullptr;
  if (!vehicle) return;
  Owner().SetParent(nullptr);
  Owner().SetRotation(engine::NoTurn);
  vehicle->StopUsing();
  vehicle->Dispose();
}

void PlayerController::OnWorldReset() {
  LeaveVehicle();
  engine::Destroy(&Owner());
}
