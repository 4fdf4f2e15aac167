#pragma once

#include "player/movement/player_movement.h"
#include "player/player.h"
#include "tests/worlds/play.h"

namespace Play {

/// Moves a tame animal in front of the player and mounts it with the key G.
inline void Ride(engine::Object& animal) {
  const Player& player = *Player::get();
  animal.SetPosition(player.Feet() + 0.5f * player.Owner().Forward() + 0.1f * engine::Up);
  Pass(0.15);
  Do("hold G 0.1");
  ASSERT_TRUE(player.Movement().IsMounted());
}

}  // namespace Play
