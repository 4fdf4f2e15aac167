/*
 * Keeps a fractional position that follows the player's input, and hands the owner only whole
 * cells. Whenever the rounded cell changes, the derived class sets the height.
 */
#include "crafting/blueprints/isometric_placeable_object.h"

#include "engine/core/clock.h"
#include "player/inventory/player_data.h"

using engine::vec3;

void IsometricPlaceableObject::OnCreated() { position_ = initialPosition_ = Owner().Position(); }

void IsometricPlaceableObject::Move(engine::vec2 input, const engine::Object& camera) {
  auto horizontal = [](vec3 direction) {
    return engine::Normalized({direction.x, 0, direction.z});
  };
  position_ += (horizontal(camera.Forward()) * input.y + horizontal(camera.Right()) * input.x) *
               (engine::Clock::UnscaledDelta() * MOVE_SPEED);
  const vec3 offset = position_ - initialPosition_;
  // Shortening the offset keeps its direction: 40 cells become 32, so at the limit the object
  // slides along a circle around its start.
  if (const float distance = glm::length(offset); distance > MAX_DISTANCE_FROM_PLAYER)
    position_ = initialPosition_ + offset * (MAX_DISTANCE_FROM_PLAYER / distance);
  const vec3 before = Owner().Position(),
             now(std::round(position_.x), before.y, std::round(position_.z));
  // Slow input adds up in `position_` until it reaches another cell.
  if (now == before) return;
  Owner().SetPosition(now);
  SnapToGround();
}

void IsometricPlaceableObject::Use() const {
  if (craftableId >= 0) PlayerData::get().playerItems.AddCraftable(craftableId, -1);
}
