/*
 * Connects the Body component to its Bullet rigid body, which World adds and removes as the
 * component is enabled and disabled. Each access goes through Ready, and without a rigid body
 * getters return zero and changes are dropped. Velocities and forces act on the rigid body at once
 * and wake it, but are ignored for kinematic bodies. MovePosition and MoveRotation only store a
 * target, for kinematic bodies too.
 */
#include "engine/bodies/body.h"

#include "engine/bodies/world.h"
#include "engine/core/clock.h"

namespace engine {

REGISTER_COMPONENT(Body)

namespace {
/// Converts a force of any mode to the impulse that it has in one physics step.
btVector3 Impulse(vec3 force, ForceMode mode, float mass) {
  bool continuous = mode == ForceMode::Force || mode == ForceMode::Acceleration;
  bool ignoresMass = mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange;
  // With mass 2 and a step of 0.02 s, a Force of 10 becomes the impulse 0.2, which changes the
  // velocity by 0.1. An Acceleration of 10 becomes 0.4; Bullet divides by the mass again, which
  // leaves 0.2.
  return ToBullet(force * (continuous ? Clock::PhysicsDelta() : 1.0f) *
                  (ignoresMass ? mass : 1.0f));
}
}  // namespace

Body::Body() = default;
// Defined here because the unique_ptr needs the complete BodyInWorld to delete it, and the header
// only declares that type.
Body::~Body() = default;

void Body::OnEnabled() { World::The().Add(*this); }
void Body::OnDisabled() { World::The().Remove(*this); }
void Body::OnMoved() {
  // Moves made while `writing` is set don't count as teleports.
  if (!inWorld_ || inWorld_->writing) return;
  inWorld_->teleported = true;
  World::The().Changed(*inWorld_);
}

BodyInWorld* Body::Ready() const { return World::The().Ready(*this); }

vec3 Body::Velocity() const {
  auto* moving = Ready();
  return moving ? FromBullet(moving->rigid.getLinearVelocity()) : vec3(0);
}

void Body::SetVelocity(vec3 velocity) {
  auto* moving = Ready();
  if (!moving || kinematic) return;
  moving->rigid.setLinearVelocity(ToBullet(velocity));
  // Setting a velocity doesn't wake a sleeping body in Bullet, and a sleeping body isn't moved.
  moving->rigid.activate(true);
}

vec3 Body::AngularVelocity() const {
  auto* moving = Ready();
  return moving ? FromBullet(moving->rigid.getAngularVelocity()) : vec3(0);
}

void Body::SetAngularVelocity(vec3 velocity) {
  auto* moving = Ready();
  if (!moving || kinematic) return;
  moving->rigid.setAngularVelocity(ToBullet(velocity));
  moving->rigid.activate(true);
}

void Body::AddForce(vec3 force, ForceMode mode) {
  auto* moving = Ready();
  if (!moving || kinematic) return;
  moving->rigid.applyCentralImpulse(Impulse(force, mode, moving->rigid.getMass()));
  moving->rigid.activate(true);
}

void Body::AddForceAt(vec3 force, vec3 point, ForceMode mode) {
  auto* moving = Ready();
  if (!moving || kinematic) return;
  // Bullet expects the point relative to the centre of mass, which is the origin of its world
  // transform.
  btVector3 arm = ToBullet(point) - moving->rigid.getWorldTransform().getOrigin();
  moving->rigid.applyImpulse(Impulse(force, mode, moving->rigid.getMass()), arm);
  moving->rigid.activate(true);
}

void Body::AddTorque(vec3 torque, ForceMode mode) {
  auto* moving = Ready();
  if (!moving || kinematic) return;
  btRigidBody& rigid = moving->rigid;
  // Mass 1, because inertia, not mass, resists rotation. In the modes that ignore mass the result
  // is itself the change of angular velocity, so it is added directly; applyTorqueImpulse would
  // apply the inertia.
  btVector3 impulse = Impulse(torque, mode, 1);
  if (mode == ForceMode::Acceleration || mode == ForceMode::VelocityChange)
    rigid.setAngularVelocity(rigid.getAngularVelocity() + impulse * rigid.getAngularFactor());
  else
    rigid.applyTorqueImpulse(impulse);
  rigid.activate(true);
}

void Body::AddOwnTorque(vec3 torque, ForceMode mode) {
  AddTorque(Owner().Rotation() * torque, mode);
}

void Body::MovePosition(vec3 position) {
  // A later call before the target is used replaces the earlier one.
  if (auto* moving = Ready()) moving->targetPosition = position;
}

void Body::MoveRotation(quat rotation) {
  if (auto* moving = Ready()) moving->targetRotation = rotation;
}

bool Body::Sleeping() const {
  auto* moving = Ready();
  return !moving || !moving->rigid.isActive();
}

}  // namespace engine
