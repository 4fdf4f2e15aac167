#include "player/looks/player_graphic.h"

REGISTER_COMPONENT(PlayerGraphic)

void PlayerGraphic::OnCreated() {
  if (!isNPC) controlledPlayerInstance = this;
}
void PlayerGraphic::ShowBodyAndLegs(bool) {}
