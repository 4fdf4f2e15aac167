// A character controller walks a capsule through the world: the player, and whoever moves as
// surely.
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

/// An upright capsule that the game moves, and only the game: nothing pushes or carries it. It
/// slides along walls, climbs low steps and follows the ground down. For others it is a collider;
/// itself it passes through triggers and through what is below its own object.
class CapsuleMover : public Collider {
 public:
  vec3 center{0};
  float radius = 0.5f;
  /// With the round ends. Grows and shrinks about the centre.
  float height = 2;
  /// Height of the steps that it climbs, and follows down, without a jump.
  float stepOffset = 0.3f;
  /// The steepest ground it stands on, in degrees.
  float slopeLimit = 45;
  /// Distance kept from everything.
  float skin = 0.01f;
  DESCRIBE(CapsuleMover, Collider, center, radius, height, stepOffset, slopeLimit, skin)

  /// Moves as far as the world lets it. Does nothing while switched off. Call it in each physics
  /// step, between which it is shown on its way, or in each frame.
  void Move(vec3 delta);
  /// Moves at a speed along the ground, in units a second, and lets gravity pull. The speed's y is
  /// ignored. Tells whether it stands on the ground.
  bool SimpleMove(vec3 velocity);

  // What the last Move met
  bool Grounded() const { return grounded_; }
  /// Straight up while in the air.
  vec3 GroundNormal() const { return groundNormal_; }
  bool HitSide() const { return hitSide_; }
  bool HitCeiling() const { return hitCeiling_; }

  struct Touch {
    Collider* collider;
    Body* body;  // of the collider, or none
    vec3 point;
    vec3 normal;  // towards the capsule
    vec3 motion;  // that was asked of Move
  };
  /// After each Move, once for each collider that was in the way; the ground is one of them.
  Event<const Touch&> touched;

 private:
  std::unique_ptr<btCollisionShape> MakeShape(vec3 scale) const override;
  vec3 Center() const override { return center; }

  bool grounded_ = false, hitSide_ = false, hitCeiling_ = false;
  vec3 groundNormal_ = Up;
  float fallSpeed_ = 0;
  vec2 size_{0};  // that the shape was made for
};

}  // namespace engine
