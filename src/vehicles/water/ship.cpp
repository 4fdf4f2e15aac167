#include "vehicles/water/ship.h"

#include <utility>

#include "combat/ship_damage.h"

REGISTER_COMPONENT(Ship)

void Ship::OnLeave(Leaving how) {
  Boat::OnLeave(how);  // the crew is in the water now
  if (how != Leaving::Destroyed) return;
  SinkingShip::Begin(*chassis, sinksWith);
  Tell("ship.sunk", "Your ship sinks! Make another one in the workshop");
}

void Ship::OnDriver(bool sits) {
  if (sits && !std::exchange(hasTold_, true))
    Tell("ship.controls",
         "Turn your side to them, look there, and fire with the left mouse button");
}
