#include "player/movement/player_controller.h"

#include "player/input/mouse_look_controller.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"

REGISTER_COMPONENT(PlayerController)

void PlayerController::EnablePlayerVehicleScripts(bool enable) {
  engine::Object& player = Owner();
  if (auto* look = player.GetInChildren<GameUI::MouseLookController>()) {
    look->SetEnabled(enable);
    look->Owner().SetLocalRotation(engine::NoTurn);
  }
  engine::Component* parts[] = {player.Get<engine::CapsuleMover>(),
                                player.Get<Dunmarl::CapsuleMotor>(),
                                player.Get<Dunmarl::PlayerMovement>()};
  for (auto* part : parts)
    if (part) part->SetEnabled(enable);
  if (auto* human = player.Find("human")) human->SetActive(enable);
}

void PlayerController::OnWorldReset() {
  if (auto* vehicle = isInVehicle ? Owner().GetInParents<DrivenVehicle>() : nullptr) {
    Owner().SetParent(nullptr);
    Owner().SetRotation(engine::NoTurn);
    vehicle->StopUsing();
    vehicle->Dispose();
  }
  engine::Destroy(&Owner());
}
