#pragma once

#include "engine/bodies/colliders.h"

/// Makes a creature rideable. While it is ridden it is a child of the player, whose own movement
/// carries it. Vehicles move themselves and carry the player instead: see DrivenVehicle.
class Mountable : public engine::Component {
 public:
  float speedMultiplier = 1.5f;              // multiplies the player's walking speed
  engine::vec3 relativeMountPos{0, 2, 0};    // the local point where the rider sits
  engine::vec3 relativeBottomPos{0, -1, 0};  // the position of the mount's feet, in its local space
  bool isFlying = false;                     // the mount can fly, so its rider moves in flying mode
  DESCRIBE(Mountable, engine::Component, speedMultiplier, relativeMountPos, relativeBottomPos,
           isFlying)

  /// Starts or stops the mount's walking animation.
  virtual void simulateMovement(bool walks);
  /// Starts the ride: turns the mount's physics off and seats it under the rider.
  virtual void MountMob(engine::Object& rider);
  /// Ends the ride. The mount stays where it is and returns to its former parent.
  virtual void Unmount();

  /// The height from the mount's feet to the seat, which becomes the height of the player's
  /// capsule.
  float GetMountHeight() const;
  /// The lowest world height of the mount's renderers, or 1 if it has none.
  float CalculateMinBoundsY() const;
  /// How far the mount's origin is above its lowest visible point.
  float GetBottomToCenterOffset() const { return Owner().Position().y - CalculateMinBoundsY(); }

  /// Returns the bouncing marker over the mount, a child with a PositonPingPong, or null.
  engine::Object* TryToFinIndicator() const;
  /// Shows or hides the bouncing marker over the mount, if there is one.
  void TryToEnableIndicator(bool enable) const;

 private:
  void MountAndPosition(engine::Object& rider);

  bool wasKinematic_ = false;
  engine::Ref<engine::Object> formerParent_;
  std::vector<engine::Ref<engine::Collider>> disabledColliders_;  // enabled again after the ride
};
