#pragma once

#include "common/core/claims.h"
#include "engine/bodies/capsule_mover.h"

namespace Dunmarl {

/// Walks, jumps, falls and flies with the CapsuleMover beside it, which it moves in each frame: the
/// eyes above it go as smoothly as the picture changes.
class CapsuleMotor : public engine::Component {
 public:
  // What it is able to do; in units and seconds
  float maxForwardSpeed = 3, maxBackwardsSpeed = 3, maxSidewaysSpeed = 3;
  float maxGroundAcceleration = 30, maxAirAcceleration = 20;
  float gravity = 18, maxFallSpeed = 40;
  float baseHeight = 1;        // of a jump that is let go at once
  float extraHeight = 0.5f;    // more, for one that is held
  bool followsAtOnce = false;  // has its full speed in the moment that it is asked for
  DESCRIBE(CapsuleMotor, engine::Component, maxForwardSpeed, maxBackwardsSpeed, maxSidewaysSpeed,
           maxGroundAcceleration, maxAirAcceleration, gravity, maxFallSpeed, baseHeight,
           extraHeight, followsAtOnce)

  // What is asked of it
  engine::vec3 inputMoveDirection{0};  // in the world; 1 long for full speed
  bool inputJump = false;              // jumps from the ground, again and again

  engine::vec3 velocity{0};
  /// Something else has the body: it rests, and is in nobody's way.
  Common::Claims carried{[this](bool carried) { Carry(carried); }};
  /// How far the last frame lifted the feet onto a low step, or set them down from one.
  float stepped() const { return stepped_; }
  bool IsGrounded() const;
  /// Something pushes it, in units a second: for a moment its own feet count for nothing.
  void Push(engine::vec3 speed);

  void OnCreated() override { mover_ = Owner().Get<engine::CapsuleMover>(); }
  void OnFrame() override;

 private:
  void Carry(bool carried);
  void Accelerate(float seconds);
  float RiseAndFall(float seconds);

  engine::Ref<engine::CapsuleMover> mover_;
  float stepped_ = 0;
  float pushed_ = 0;      // seconds
  float heldHeight_ = 0;  // that the present jump may still gain
};

}  // namespace Dunmarl
