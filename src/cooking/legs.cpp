/*
 * Walks an object in a straight line over the ground to the last place it was sent, turning it on
 * the way.
 */
#include "cooking/legs.h"

#include "engine/core/clock.h"

namespace Cooking {

REGISTER_COMPONENT(Legs)

void Legs::GoTo(engine::vec3 place) {
  target_ = place;
  going_ = true;
}

void Legs::OnFrame() {
  if (!going_) return;
  engine::vec3 way = target_ - Owner().Position();
  way.y = 0;
  const float distance = glm::length(way), step = speed * engine::Clock::Delta();
  // This also catches a distance of 0, by which the step below would divide.
  if (distance <= step) {
    Owner().SetPosition(Owner().Position() + way);
    going_ = false;
    return;
  }
  Owner().SetPosition(Owner().Position() + way / distance * step);
  Owner().SetRotation(engine::RotateTowards(Owner().Rotation(), engine::LookRotation(way),
                                            720 * engine::Clock::Delta()));
}

}  // namespace Cooking
