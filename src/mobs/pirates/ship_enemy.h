// The pirates' ships. They are spawned like any other enemy:
//
//   mobs.Spawn({.kind = MobsContainer::GetMobByName("PirateSloop"), .position = atSea});
//
// Each cannon is a Turret on a child object that faces away from the ship's side.
#pragma once

#include "combat/turret.h"
#include "mobs/mob_navigator.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/nodes.h"

/// Moves a ship only in the direction of its bow, turns it slowly, and stops it before a shore.
class ShipMobNavigator : public SwimmingMobNavigator {
 public:
  DESCRIBE(ShipMobNavigator, SwimmingMobNavigator)

  void SetDestination(engine::vec3 point) override;

 protected:
  void UpdateMovement() override;
  bool EndMovementCondition() const override;

 private:
  engine::vec3 AwayFromOthers() const;
};

/// A pirate ship. It sails into range, circles the player with its side towards him, and fires
/// broadsides. The fuses spark before each one, so the player has time to dodge.
class ShipEnemy : public EnemyMob {
 public:
  float shootRange = 20;
  float shootMaxOffDegrees = 5;  // a cannon fires only if it points within this angle of its target
  float afterShootCooldown = 2.5f;  // the minimum seconds from the end of one broadside to the next
  engine::Ref<engine::Object> chassis;  // the parent of all visible parts; it rolls and sinks
  std::string sinksWith = "effects/ship-sinks";
  std::vector<int> cargo;  // the ids of the resources that the ship drops when it sinks
  int coins = 3;
  DESCRIBE(ShipEnemy, EnemyMob, shootRange, shootMaxOffDegrees, afterShootCooldown, chassis,
           sinksWith, cargo, coins)
  REQUIRED(chassis)

  /// Ends the ship's fight: it sails away from the player and disappears in the distance, unless he
  /// still sinks it. A ship that has lost half of its hit points sinks at once, with its cargo.
  void SailHome();
  /// Stops, and turns the nearer side of the ship towards `point`.
  void LootAtSideway(engine::vec3 point);

  void OnStart() override;
  void OnFrame() override;
  /// Knockback makes the ship roll instead of moving it.
  void Push(engine::vec3 speed) override;
  void OnDig() override {}
  /// Sinks the ship, and drops its cargo and coins as floating pickups.
  void Die() override;

 protected:
  Top ConstructTopParallelNode() override;

 private:
  struct SailNode;
  struct ShootNode;
  /// Steers towards the player or, once in range, around him. Returns false if the ship is in range
  /// but has no room to circle.
  bool Sail();
  void SailAway(const Player& player);
  void Aim();
  engine::Routine Broadside();
  engine::vec3 AimPoint() const;
  /// The cannons that are aimed at `point`.
  std::vector<Turret*> CannonsAimedAt(engine::vec3 point) const;

  std::vector<engine::Ref<Turret>> cannons_;
  double nextCheckTime_ = 0, nextBroadsideTime_ = 0;
  bool isFiring_ = false, sailsHome_ = false;
  // Where and when the ship was last seen to move on its way home.
  engine::vec3 lastProgress_{0};
  double lastProgressTime_ = 0;
  float circleDirection_ = 1;  // 1 or -1: the direction in which the ship circles the player
  float roll_ = 0, rollSpeed_ = 0;
  engine::vec3 lastTargetPosition_{0}, targetVelocity_{0};
};

namespace Common::BehaviourTrees {

/// Turns a ship's side to the player. It runs until the side is within `aimOffDegree` degrees of
/// him, and fails while he can't be hunted.
class AimAtTargetNode : public MobNode {
 public:
  AimAtTargetNode(ShipEnemy& ship, float aimOffDegree)
      : MobNode(ship), ship_(ship), aimOffDegree_(aimOffDegree) {}
  void Update() override;

 private:
  ShipEnemy& ship_;
  float aimOffDegree_;
};

}  // namespace Common::BehaviourTrees
