#pragma once

#include "engine/canvas/area.h"
#include "player/player.h"

/// Places a HUD arrow `radius` canvas units from the centre, and turns it to show a direction of
/// the world. The player's view direction is up on the screen, and the arrow's sprite must point
/// up.
inline void PointTo(engine::Object& arrow, engine::vec3 direction, float radius) {
  const engine::vec3 view = Player::get()->Eyes().Forward();
  const float angle = std::atan2(direction.x, direction.z) - std::atan2(view.x, view.z);
  arrow.Get<engine::Area>()->position = radius * engine::vec2(std::sin(angle), std::cos(angle));
  arrow.SetLocalAngles({0, 0, -glm::degrees(angle)});
}
