/*
 * Attaches a creature to its rider and detaches it again. MountMob stops the body, switches off
 * the solid colliders and makes the creature a child of the rider; Unmount undoes this from the
 * state that MountMob saved, so it has to come second.
 */
#include "player/movement/mountable.h"

#include "common/scene/motions.h"
#include "engine/animation/animator.h"
#include "engine/bodies/body.h"
#include "engine/graphics/renderer.h"

using engine::vec3;

REGISTER_COMPONENT(Mountable)

void Mountable::simulateMovement(bool walks) {
  if (auto* animator = Owner().GetInChildren<engine::Animator>())
    animator->SetBool("walking", walks);
}

void Mountable::MountMob(engine::Object& rider) {
  if (auto* body = Owner().Get<engine::Body>()) {
    body->SetVelocity(vec3(0));
    body->SetAngularVelocity(vec3(0));
    wasKinematic_ = std::exchange(body->kinematic, true);
  }
  // During the ride, only the player's capsule collides with things. It reaches down to the ground.
  for (auto* collider : Owner().GetAllInChildren<engine::Collider>())
    if (!collider->trigger && collider->Enabled()) {
      collider->SetEnabled(false);
      // Only colliders that were on are listed, so Unmount doesn't enable one that was off before
      // the ride.
      disabledColliders_.push_back(*collider);
    }
  MountAndPosition(rider);
}

void Mountable::MountAndPosition(engine::Object& rider) {
  formerParent_ = Owner().Parent();
  vec3 scale = Owner().Scale();
  Owner().SetParent(&rider);
  // Puts the rider's origin midway between seat and feet. With the default points and scale 1 the
  // offset is -0.5, so the seat is at 1.5 and the feet are at -1.5.
  Owner().SetLocalPosition(-0.5f * (relativeMountPos + relativeBottomPos) * scale);
  Owner().SetLocalRotation(engine::NoTurn);
}

void Mountable::Unmount() {
  Owner().SetParent(formerParent_);
  for (const auto& collider : std::exchange(disabledColliders_, {}))
    if (collider) collider->SetEnabled(true);
  if (auto* body = Owner().Get<engine::Body>()) body->kinematic = wasKinematic_;
  simulateMovement(false);
}

float Mountable::GetMountHeight() const {
  return (relativeMountPos.y - relativeBottomPos.y) * Owner().Scale().y;
}

float Mountable::CalculateMinBoundsY() const {
  const auto renderers = Owner().GetAllInChildren<engine::Renderer>();
  // Starting from 1 in both cases would give 1 for a mount standing at height 20.
  float lowest = renderers.empty() ? 1 : INFINITY;
  for (const auto* renderer : renderers) lowest = std::min(lowest, renderer->WorldBounds().Min().y);
  return lowest;
}

engine::Object* Mountable::TryToFinIndicator() const {
  const auto* marker = Owner().GetInChildren<PositonPingPong>(engine::Search::All);
  return marker ? &marker->Owner() : nullptr;
}

void Mountable::TryToEnableIndicator(bool enable) const {
  if (engine::Object* indicator = TryToFinIndicator()) indicator->SetActive(enable);
}
