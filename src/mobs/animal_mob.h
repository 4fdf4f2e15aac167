#pragma once

#include "mobs/mob.h"
#include "player/hover/removable.h"

/// An animal or, as a HumanMob, a person. `logic` selects one of a few ready-made behaviour trees.
/// The template sets it, and taming changes it.
class AnimalMob : public Mob, public Removable {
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
  float spawnYOffset = 0;  // units by which the mob is lifted when it spawns
  /// Seconds from finding a dig spot until a pet may follow the player again.
  float resourceWaitFrom = 4, resourceWaitTo = 6;
  // The pause between two walks in seconds, the length of a walk in units, and the speeds in units
  // a second
  float wanderWaitFrom = 8, wanderWaitTo = 18;
  float wanderDistanceFrom = 3, wanderDistanceTo = 10;
  float wanderSpeed = 1.2f, runSpeed = 5.5f;
  float startleDistance = 1.8f;  // a calm mob reacts when the player runs past within this distance
  DESCRIBE(AnimalMob, Mob, logic, spawnYOffset, resourceWaitFrom, resourceWaitTo, wanderWaitFrom,
           wanderWaitTo, wanderDistanceFrom, wanderDistanceTo, wanderSpeed, runSpeed,
           startleDistance)

  bool tamed = false;  // set by the Pettable on the same object
  bool IsTamed() const override { return tamed; }

  /// True while the player rides the animal. Its behaviour tree and colliders are off meanwhile.
  bool mountMode() const { return mountMode_; }
  bool IsRidden() const override { return mountMode_; }
  void SetMountMode(bool ridden);
  /// The bounding box of all the mob's renderers, in its local space.
  engine::Bounds relativeBounds() const;

  /// Sets the animator trigger called `name`, if the mob's animator has one.
  void Gesture(const char* name) const;
  /// Sets the animator trigger called `gesture`, and plays a sound of the mob's Voice.
  void Speak(const char* gesture) const;

  /// Whether digging at the mob may remove it. If `tamingAllowed`, a tameable animal without loot
  /// is spared.
  bool CanBeDespawned(bool tamingAllowed) const override;
  void OnDig() override { Die(); }

  void OnStart() override;

 protected:
  /// Reacts to a hit: the mob cries out and, unless it is tamed, ridden or dead, runs away.
  /// `direction` points away from the attacker.
  virtual void OnHurt(engine::vec3 direction);
  Top ConstructTopParallelNode() override;
  /// Puts a pet that fell out of the world back at its home, or else at the player. Returns false
  /// for a wild animal, which is then despawned.
  bool TryToSpawnAgain() override;

 private:
  bool mountMode_ = false;
};
DESCRIBE_ENUM_IN(AnimalMob, AnimalLogic, WANDER, WANDER_RUN_FROM_PLAYER, WANDER_RUN_TO_PLAYER,
                 FLY_AROUND, SWIM_AROUND, FOLLOW_PLAYER, STAY_IN_PLACE, RUN_TO_RESOURCE)
