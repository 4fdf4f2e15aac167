/*
 * Detects a stalled fight by adding up the hit points of the player, his vehicle and the enemies
 * in each frame and timing how long that sum stays the same.
 */
#include "nights/fight_watch.h"

#include "combat/strike.h"
#include "engine/core/clock.h"
#include "mobs/mob.h"
#include "nights/wave_spawner.h"
#include "player/player.h"

namespace Gameplay {

void FightWatch::Update() {
  float hitPoints = 0;
  auto count = [&](const engine::Object& fighter) {
    if (const auto* health = fighter.Get<Health>()) hitPoints += health->hp();
  };
  if (const Player* player = Player::get()) count(player->Owner());
  if (const engine::Object* vehicle = Combat::PlayersVehicle()) count(*vehicle);
  for (const Mob* mob : Enemies()) count(mob->Owner());
  // The exchange stores the new sum and yields the last one; healing counts as a change just as
  // damage does.
  const bool changed = std::exchange(hitPoints_, hitPoints) != hitPoints;
  quietSeconds_ = changed ? 0 : quietSeconds_ + engine::Clock::Delta();
}

}  // namespace Gameplay
