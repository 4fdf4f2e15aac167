// Navigators move mobs. The behaviour tree sets a destination and a speed; the navigator moves the
// mob there in each physics step, and gives up after a timeout. There is no pathfinding: a walker
// goes straight, jumps onto steps, and stops at walls, water and deep holes.
#pragma once

#include <optional>

#include "engine/core/object.h"

class Mob;

/// The navigator of walking mobs, and the base class of the others. It goes on the same object as
/// the Mob.
class MobNavigator : public engine::Component {
 public:
  /// A destination within this horizontal distance counts as reached.
  static constexpr float MIN_OFFSET_TO_APPLY_DESTINATION = 1.25f;
  static constexpr float JUMP_BLOCK_DURATION = 0.5f;  // the cooldown between jumps, in seconds
  static constexpr float TIMEOUT_AFTER = 6;           // seconds after which a walk is given up
  /// The distance from the player, along x or z, beyond which IsTooFarToMove is true.
  static constexpr float MAX_DISTANCE_TO_MOVE = 100;

  float speed = 1;               // the mob's movement speed, in units a second
  float rotationSpeed = 180;     // the mob's turning speed, in degrees a second
  float usualPace = 1.2f;        // the speed at which the walk animation matches the ground
  bool likesWater = false;       // the mob enters water willingly, and spawns at lakes
  bool dontMoveIfTooFar = true;  // true makes the mob stand still while it is far from the player
  DESCRIBE(MobNavigator, engine::Component, speed, rotationSpeed, usualPace, likesWater,
           dontMoveIfTooFar)

  /// Starts moving to the point, unless the mob is already there.
  virtual void SetDestination(engine::vec3 point);
  engine::vec3 destination() const { return destination_; }
  /// Starts moving to the current destination, and restarts the timeout.
  void StartMovement();
  void ForceEndMovement() { EndMovement(); }
  bool moving() const { return moving_; }
  void Jump();
  /// True when a block stands right in front of the mob, whether it can jump onto it or not.
  bool obstacleAhead() const;
  bool IsTooFarToMove() const;

  void OnCreated() override;
  void OnPhysicsStep() override;

 protected:
  virtual bool EndMovementCondition() const;
  virtual void UpdateMovement();
  virtual void UpdateJump();
  virtual void EndMovement();

  Mob& mob() const { return *mob_; }
  void TurnTowards(engine::vec3 direction);
  /// The normalised horizontal direction to the destination; zero at the destination.
  engine::vec3 DirectionToDestination() const;
  float DistanceToDestination() const;

  engine::vec3 destination_{0};

 private:
  enum class Ahead { Free, Step, Wall };  // what is in front of the mob
  Ahead LookAhead(engine::vec3 direction) const;
  void DrawDebugGizmos() const;
  bool IsBlockedByPlayer(engine::vec3 direction) const;
  void SetMoving(bool moving);

  engine::Ref<Mob> mob_;
  bool moving_ = false, waitsForPlayer_ = false;
  Ahead ahead_ = Ahead::Free;
  double lastJumpTime_ = 0, movementTimeout_ = 0, nextLookAheadTime_ = 0;
  std::optional<double> blockedSince_;
};

/// The navigator of birds. It climbs over obstacles, cruises above the ground and lands at the
/// destination.
class FlyingMobNavigator : public MobNavigator {
 public:
  /// A bird starts to descend at this horizontal distance from its destination.
  static constexpr float FALLING_START_DISTANCE = 10;

  float maxFlyingSpeed = 4;  // the fastest climb or descent, in units a second
  float cruisingHeight = 4;  // the bird's flight height above the ground, in units
  DESCRIBE(FlyingMobNavigator, MobNavigator, maxFlyingSpeed, cruisingHeight)

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}
  void EndMovement() override;

 private:
  float HighestGroundAhead(engine::vec3 direction) const;
  float floor_ = 0;  // the height of the highest ground below and just ahead
  double nextGroundCheckTime_ = 0;
};

/// The navigator of fish. It never leaves the water: for a destination on land, it swims as near as
/// the shore allows.
class SwimmingMobNavigator : public MobNavigator {
 public:
  DESCRIBE(SwimmingMobNavigator, MobNavigator)

  void SetDestination(engine::vec3 point) override;
  void OnStart() override;

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}
  void EndMovement() override;
};
