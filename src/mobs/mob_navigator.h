// How creatures get about. Whoever decides gives a place to go to and a speed; the navigator drives
// the creature there in each physics step, and gives up what takes too long. There is no search for
// a way: it goes straight, hops onto steps, and turns away from walls, water and deep holes.
#pragma once

#include <optional>

#include "engine/core/object.h"

class Mob;

/// For who walks. Beside the Mob.
class MobNavigator : public engine::Component {
 public:
  /// Nearer than this one is there.
  static constexpr float MIN_OFFSET_TO_APPLY_DESTINATION = 1.25f;
  static constexpr float JUMP_BLOCK_DURATION = 0.5f;  // seconds from one hop to the next
  static constexpr float TIMEOUT_AFTER = 6;           // seconds of a walk
  static constexpr float MAX_DISTANCE_TO_MOVE = 100;  // from the player, along x or z

  float speed = 1;               // units a second
  float rotationSpeed = 180;     // degrees a second
  float usualPace = 1.2f;        // at which the figure's steps fit the ground
  bool likesWater = false;       // lives on shores, and swims as well as it walks
  bool dontMoveIfTooFar = true;  // stands still while IsTooFarToMove
  DESCRIBE(MobNavigator, engine::Component, speed, rotationSpeed, usualPace, likesWater,
           dontMoveIfTooFar)

  /// Goes to that place, if it isn't there already.
  virtual void SetDestination(engine::vec3 point);
  engine::vec3 destination() const { return destination_; }
  /// Goes on towards the present destination.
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
  /// Along the ground, of length 1; zero at the destination.
  engine::vec3 WayToDestination() const;
  float DistanceToDestination() const;

  engine::vec3 destination_{0};

 private:
  enum class Ahead { Free, Step, Wall };
  Ahead LookAhead(engine::vec3 way) const;
  void DrawDebugGizmos() const;
  bool PlayerIsInTheWay(engine::vec3 way) const;
  void SetMoving(bool moving);

  engine::Ref<Mob> mob_;
  bool moving_ = false, waits_ = false;
  Ahead ahead_ = Ahead::Free;
  double lastJumpTime_ = 0, movementTimeout_ = 0, looksAgain_ = 0;
  std::optional<double> blockedSince_;
};

/// Climbs over what is in the way, and comes down where it arrives.
class FlyingMobNavigator : public MobNavigator {
 public:
  static constexpr float FALLING_START_DISTANCE = 10;  // from the destination

  float maxFlyingSpeed = 4;  // upwards, units a second
  float cruisingHeight = 4;  // above the ground
  DESCRIBE(FlyingMobNavigator, MobNavigator, maxFlyingSpeed, cruisingHeight)

 protected:
  void UpdateMovement() override;
  void UpdateJump() override {}
  void EndMovement() override;

 private:
  float HighestAhead(engine::vec3 way) const;
  float floor_ = 0;  // below it and before it
  double looksDownAgain_ = 0;
};

/// Stays in the water, whatever it is asked for: it comes as near as the shore lets it.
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
