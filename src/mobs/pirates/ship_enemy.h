// Pirates: toy ships that come over the water. As monsters, they come only if somebody lets them:
//
//   MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName("PirateSloop"), .place =
//   *place});
//
// Their Turrets stand along both sides, each on an object of its own that looks away from the ship.
#pragma once

#include "combat/turret.h"
#include "mobs/mob_navigator.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/nodes.h"

/// Sails along its bow, which it turns slowly, and never onto a shore.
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

/// Comes near enough to shoot, turns the nearer side to the player, and circles around him so. It
/// lights the fuses before it fires: time to sail out of the way, or to run behind a wall.
class ShipEnemy : public EnemyMob {
 public:
  float shootRange = 20;
  float shootMaxOffDegrees = 5;         // a cannon that looks past him by more isn't fired
  float afterShootCooldown = 2.5f;      // seconds from one broadside to the next
  engine::Ref<engine::Object> chassis;  // all that is seen; rolls on the waves, and sinks
  std::string sinksWith = "effects/ship-sinks";
  std::vector<int> cargo;  // resources that float away from it
  int coins = 3;
  DESCRIBE(ShipEnemy, EnemyMob, shootRange, shootMaxOffDegrees, afterShootCooldown, chassis,
           sinksWith, cargo, coins)
  REQUIRED(chassis)

  /// Stops, and turns the nearer side of the ship towards `point`.
  void LootAtSideway(engine::vec3 point);

  void OnStart() override;
  void OnFrame() override;
  /// No blow moves a ship. It rolls.
  void Push(engine::vec3 speed) override;
  void OnDig() override {}
  /// Its sails come down, and it sinks. What it had on board floats.
  void Die() override;

 protected:
  Top ConstructTopParallelNode() override;

 private:
  struct SailNode;
  struct ShootNode;
  /// Returns false if the ship is in range but has no room to circle.
  bool Sail();
  void Aim();
  engine::Routine Broadside();
  engine::vec3 AimsAt() const;
  /// Its cannons that look there.
  std::vector<Turret*> Bearing(engine::vec3 point) const;

  std::vector<engine::Ref<Turret>> cannons_;
  double nextCheckTime_ = 0, nextBroadsideTime_ = 0;
  bool isFiring_ = false;
  float circleDirection_ = 1;  // around the player, or -1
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
