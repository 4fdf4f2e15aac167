#pragma once

#include "engine/canvas/area.h"
#include "player/player.h"

/// Puts a picture that points upwards at the side of the middle where something is, seen from the
/// player, `away` units of the canvas from there.
inline void PointTo(engine::Object& picture, engine::vec3 way, float away) {
  const engine::vec3 ahead = Player::get()->Eyes().Forward();
  const float angle = std::atan2(way.x, way.z) - std::atan2(ahead.x, ahead.z);
  picture.Get<engine::Area>()->position = away * engine::vec2(std::sin(angle), std::cos(angle));
  picture.SetLocalAngles({0, 0, -glm::degrees(angle)});
}
