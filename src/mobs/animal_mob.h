#pragma once

#include "mobs/mob.h"

/// Animals, and through HumanMob people: one of a few ways to live, written in the template and
/// changed when the player tames it.
class AnimalMob : public Mob {
 public:
  enum class AnimalLogic {
    WANDER,
    WANDER_RUN_FROM_PLAYER,
    WANDER_RUN_TO_PLAYER,
    FLY_AROUND,
    SWIM_AROUND,
    FOLLOW_PLAYER,
    STAY_IN_PLACE,
    RUN_TO_RESOURCE
  };
  AnimalLogic logic = AnimalLogic::WANDER;
  float spawnYOffset = 0;
  // Seconds, and units
  float wanderWaitFrom = 8, wanderWaitTo = 18;
  float wanderDistanceFrom = 3, wanderDistanceTo = 10;
  float wanderSpeed = 1.2f, runSpeed = 5.5f;
  float startleDistance = 1.8f;  // somebody who rushes past nearer than this startles it
  DESCRIBE(AnimalMob, Mob, logic, spawnYOffset, wanderWaitFrom, wanderWaitTo, wanderDistanceFrom,
           wanderDistanceTo, wanderSpeed, runSpeed, startleDistance)

  bool tamed = false;  // said by its Pettable
  bool IsTamed() const override { return tamed; }

  /// While the player rides it, it neither thinks nor is in his way.
  bool mountMode() const { return mountMode_; }
  bool IsRidden() const override { return mountMode_; }
  void SetMountMode(bool ridden);
  /// Around all that is seen of it, from its own place and as it is turned.
  engine::Bounds relativeBounds() const;

  void OnStart() override;

 protected:
  /// Somebody hit it: runs away with a cry. Pets bear it.
  virtual void OnHurt(engine::vec3 way);
  Top ConstructTopParallelNode() override;
  /// Pets do.
  bool TryToSpawnAgain() override;

 private:
  bool mountMode_ = false;
};
DESCRIBE_ENUM_IN(AnimalMob, AnimalLogic, WANDER, WANDER_RUN_FROM_PLAYER, WANDER_RUN_TO_PLAYER,
                 FLY_AROUND, SWIM_AROUND, FOLLOW_PLAYER, STAY_IN_PLACE, RUN_TO_RESOURCE)
