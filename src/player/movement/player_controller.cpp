#include "player/movement/player_controller.h"

REGISTER_COMPONENT(PlayerController)

void PlayerController::EnablePlayerVehicleScripts(bool enable, engine::Object* vehicle,
                                                  const Carried::Manner& manner) {
  if (enable || !vehicle) {
    vehicle_ = {};
    return;
  }
  driven_ = vehicle->GetInParents<DrivenVehicle>();
  Carried::Manner alongside = manner;
  alongside.takesAlong = true;
  vehicle_ = Carried::Take(*vehicle, alongside);
}

void PlayerController::LeaveVehicle() {
  if (!vehicle_) return;
  DrivenVehicle* vehicle = driven_;
  if (vehicle) vehicle->StopUsing();
  vehicle_ = {};
  if (vehicle) vehicle->OnVehicleDestroy();
}

/// The player leaves his vehicle before the world is closed. The vehicle is saved with the world
/// and doesn't return to the inventory.
void PlayerController::OnWorldReset() {
  if (DrivenVehicle* vehicle = vehicle_ ? driven_ : nullptr) vehicle->StopUsing();
  vehicle_ = {};
  engine::Destroy(&Owner());
}
