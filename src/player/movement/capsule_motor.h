#pragma once

#include "common/core/claims.h"
#include "engine/bodies/capsule_mover.h"

namespace Dunmarl {

/// The player's character motor: it turns input into walking, jumping, falling and flying. It moves
/// the CapsuleMover on the same object every frame, not every physics step, so that the camera
/// moves smoothly.
class CapsuleMotor : public engine::Component {
 public:
  // Movement limits, in units and seconds
  float maxForwardSpeed = 3, maxBackwardsSpeed = 3, maxSidewaysSpeed = 3;
  float maxGroundAcceleration = 30, maxAirAcceleration = 20;
  float gravity = 18, maxFallSpeed = 40;
  float baseHeight = 1;        // the height of a jump whose button is released at once
  float extraHeight = 0.5f;    // the most height that holding the jump button adds to a jump
  bool followsAtOnce = false;  // if true, the player reaches the input speed without accelerating
  DESCRIBE(CapsuleMotor, engine::Component, maxForwardSpeed, maxBackwardsSpeed, maxSidewaysSpeed,
           maxGroundAcceleration, maxAirAcceleration, gravity, maxFallSpeed, baseHeight,
           extraHeight, followsAtOnce)

  // Input, written by PlayerMovement
  engine::vec3 inputMoveDirection{0};  // in world space; length 1 is full speed
  bool inputJump = false;              // while true, the player jumps whenever grounded

  engine::vec3 velocity{0};
  /// Claimed by whatever carries the player, such as a vehicle. Meanwhile the motor doesn't move
  /// the player, and the capsule's collider is off.
  Common::Claims carried{[this](bool carried) { Carry(carried); }};
  /// How far the body rose (positive) or sank in the last frame while walking on the ground, in
  /// units.
  float stepped() const { return stepped_; }
  bool IsGrounded() const;
  /// Adds a knockback velocity in units a second; steering has no effect for a moment. Does nothing
  /// while the player is carried.
  void Push(engine::vec3 change);

  void OnCreated() override { mover_ = Owner().Get<engine::CapsuleMover>(); }
  void OnFrame() override;

 private:
  void Carry(bool carried);
  void Accelerate(float seconds);
  float RiseAndFall(float seconds);

  engine::Ref<engine::CapsuleMover> mover_;
  float stepped_ = 0;
  float pushed_ = 0;      // seconds left of the player's current knockback
  float heldHeight_ = 0;  // how much of `extraHeight` this jump can still gain
};

}  // namespace Dunmarl
