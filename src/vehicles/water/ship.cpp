#include "vehicles/water/ship.h"

#include <utility>

#include "combat/health.h"
#include "combat/ship_damage.h"
#include "player/player.h"

REGISTER_COMPONENT(Ship)

void Ship::OnLeave(Leaving how) {
  const bool playerAboard = isInUse();
  Boat::OnLeave(how);
  if (how != Leaving::Destroyed) return;
  SinkingShip::Begin(*chassis, sinksWith);
  if (auto* captain = playerAboard ? Player::get()->Owner().Get<Health>() : nullptr)
    captain->OnHit(captain->maxHp);
  Tell("ship.sunk", "Your ship sinks! Make another one in the workshop");
}

void Ship::OnDriver(bool sits) {
  if (!sits) return;
  view().Orbit(Owner(), cameraPivot, cameraConfig);
  if (!std::exchange(hasTold_, true))
    Tell("ship.controls",
         "Turn your side to them, look there, and fire with the left mouse button");
}
