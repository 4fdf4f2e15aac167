// A character controller, which moves a capsule through the world with collision. The player uses
// one.
//
//   auto& mover = player.Add<CapsuleMover>();
//   mover.touched.Add(*this, [](const CapsuleMover::Touch& touch) {
//     if (touch.body) touch.body->AddForce(touch.motion * 3.0f, ForceMode::Impulse);
//   });
//   mover.Move(velocity * Clock::Delta());   // each frame or step
#pragma once

#include "engine/bodies/body.h"
#include "engine/bodies/colliders.h"
#include "engine/core/event.h"

namespace engine {

/// An upright capsule that only game code moves: physics neither pushes nor carries it. It slides
/// along walls, climbs low steps and sticks to the ground on the way down. Other things collide
/// with it. The capsule itself passes through triggers and through the colliders of its own
/// children.
class CapsuleMover : public Collider {
 public:
  vec3 center{0};
  float radius = 0.5f;
  /// The capsule's total height, including the round ends. Changing it keeps the centre in place.
  float height = 2;
  /// The highest step that the capsule walks up or down without a jump.
  float stepOffset = 0.3f;
  /// The steepest slope that the capsule can stand on, in degrees.
  float slopeLimit = 45;
  /// The gap that the capsule keeps to every collider.
  float skin = 0.01f;
  DESCRIBE(CapsuleMover, Collider, center, radius, height, stepOffset, slopeLimit, skin)

  /// Moves by `delta`, as far as collisions allow; does nothing while disabled. Call it either in
  /// every physics step, where the motion is interpolated, or in every frame.
  void Move(vec3 delta);
  /// Moves horizontally with the velocity, in units a second, and applies gravity. The velocity's y
  /// is ignored. Returns whether the capsule is grounded.
  bool SimpleMove(vec3 velocity);

  // Grounded, GroundNormal, HitSide and HitCeiling give the results of the last Move.
  bool Grounded() const { return grounded_; }
  /// The normal of the ground under the capsule; straight up while it is in the air.
  vec3 GroundNormal() const { return groundNormal_; }
  bool HitSide() const { return hitSide_; }
  bool HitCeiling() const { return hitCeiling_; }

  struct Touch {
    Collider* collider;
    Body* body;  // the body of the collider that was hit; null if it has none
    vec3 point;
    vec3 normal;  // the normal of the hit surface; points towards the capsule
    vec3 motion;  // the `delta` that was passed to Move
  };
  /// Raised after each Move, once for each collider that was hit, including the ground.
  Event<const Touch&> touched;

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
  vec3 Center() const override { return center; }

  bool grounded_ = false, hitSide_ = false, hitCeiling_ = false;
  vec3 groundNormal_ = Up;
  float fallSpeed_ = 0;
  vec2 size_{0};  // the radius and height that the capsule's physics shape was built with
};

}  // namespace engine
