#pragma once

#include "engine/bodies/colliders.h"

/// On something that the player can ride. It moves under the rider, who walks for it; a vehicle
/// moves itself and takes the rider along.
class Mountable : public engine::Component {
 public:
  float speedMultiplier = 1.5f;  // of the rider's own speed
  // Where the rider sits and where it stands, in its own space
  engine::vec3 relativeMountPos{0, 2, 0}, relativeBottomPos{0, -1, 0};
  bool isFlying = false, isVehicle = false;
  DESCRIBE(Mountable, engine::Component, speedMultiplier, relativeMountPos, relativeBottomPos,
           isFlying, isVehicle)

  /// Whether it looks as if it walked.
  virtual void simulateMovement(bool walks);
  /// Takes its place below the rider.
  virtual void MountMob(engine::Object& rider);
  /// Stands where it is, below whoever had it before.
  virtual void Unmount();
  /// How high the rider's body reaches, with it.
  float GetMountHeight() const;

  // For vehicles
  virtual void MountVehicle(engine::Object& /*rider*/) {}
  /// Each physics step. The way is in the rider's space, at most 1 long.
  virtual void Move(engine::Object& /*rider*/, engine::vec3 /*way*/, float /*forward*/) {}
  virtual void SetCameraPosition(engine::Object& /*camera*/) {}
  /// False for what is only pulled along.
  virtual bool canBeControlled() const { return true; }
  /// The one to steer, if this one can't be; none if there is none.
  virtual Mountable* GetClosestTrain() { return nullptr; }

 private:
  bool wasKinematic_ = false;
  engine::Ref<engine::Object> home_;                     // its parent, while it is ridden
  std::vector<engine::Ref<engine::Collider>> passable_;  // that stop nothing meanwhile
};
