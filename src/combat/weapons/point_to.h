#pragma once

#include "engine/canvas/area.h"
#include "player/player.h"

/// Places a HUD arrow `away` canvas units from the centre, and turns it to show the world direction
/// `way`. Straight ahead is up on the screen, and the arrow's sprite must point up.
inline void PointTo(engine::Object& picture, engine::vec3 way, float away) {
  const engine::vec3 ahead = Player::get()->Eyes().Forward();
  const float angle = std::atan2(way.x, way.z) - std::atan2(ahead.x, ahead.z);
  picture.Get<engine::Area>()->position = away * engine::vec2(std::sin(angle), std::cos(angle));
  picture.SetLocalAngles({0, 0, -glm::degrees(angle)});
}
