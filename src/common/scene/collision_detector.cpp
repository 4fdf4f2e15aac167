/*
 * Filters contacts by the other object's layer and passes the rest to the receivers that still
 * exist.
 */
#include "common/scene/collision_detector.h"

REGISTER_COMPONENT(CollisionDetector)

void CollisionDetector::OnContactBegin(const engine::Contact& contact) {
  engine::Object& other = contact.other.Owner();
  // The default mask of 0 forwards nothing.
  if (!(layerMask & engine::Layer::Mask(other.Layer()))) return;
  for (const auto& receiver : receivers)
    if (receiver) receiver->OnCollision(other);
}
