// Toy soldiers, who shoot foam darts. They are spawned like any other enemy:
//
//   mobs.Spawn({.kind = MobsContainer::GetMobByName("ShootingEnemy"), .position = here});
//
// An "AntiTankEnemy" shoots explosive shells, and a "Soldier" fights for the player.
#pragma once

#include "combat/turret.h"
#include "mobs/monsters/enemy_mob.h"
#include "ports/factions.h"
#include "worlds/storage/chunk_records.h"

/// A hostile soldier, who runs towards the player and shoots at him and his allies. Its aim lags
/// behind, so it often misses a target that moves sideways.
class ShootingEnemy : public EnemyMob {
 public:
  Gun gun{.shootMaxOffDegrees = 5};
  /// The grenade that the soldier throws at a player behind cover; null if it throws none.
  std::shared_ptr<engine::Template> grenadeTemplate;
  int grenadesCount = 3;
  float afterGrenadeCooldown = 2.5f;  // the least seconds between two grenades
  bool setRandomSuit = true;          // false keeps the look that the soldier's template has
  Uniform uniform;                    // what the soldier wears in editions without factions
  DESCRIBE(ShootingEnemy, EnemyMob, gun, grenadeTemplate, grenadesCount, afterGrenadeCooldown,
           setRandomSuit, uniform)

  void Attack(const engine::Object* target) override;
  /// The soldier sits down and waves a white flag before vanishing.
  void Die() override;
  void OnStart() override;
  void OnPhysicsStep() override;

 protected:
  Common::BehaviourTrees::NodePtr ConstructAttackPlayer() override;
  Common::BehaviourTrees::NodePtr ConstructRunToEnemy() override;
  /// True if `target` is in range, not behind terrain, and no ally or object stands in the line of
  /// fire.
  bool Reaches(const engine::Object& target) const override;
  void DealHit(const engine::Object* target) override;

 private:
  void SetRandomSuit();
  bool ThrowsGrenade() const;
  void ThrowGrenade();
  engine::Object& Muzzle() const;

  engine::vec3 aimsAt_{0};
  bool isThrowing_ = false;  // the current attack is a grenade, not a shot
  double turnsToAimUntil_ = 0, nextGrenadeTime_ = 0;
};

/// A recruit, who follows the player and shoots at hostile soldiers and machines. It holds its fire
/// while the player is near the line of fire, and is saved with the world.
class Soldier : public ShootingEnemy, public Remembered {
 public:
  DESCRIBE(Soldier, ShootingEnemy)

  bool IsEnemy() const override { return false; }
  bool IsHuman() const override { return true; }
  bool IsTamed() const override { return true; }

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  /// A recruit isn't unloaded with its chunk, because it follows the player.
  bool Stays() const override { return true; }

 protected:
  Combat::Victims EnemySpottedCondition() const override;
  bool Reaches(const engine::Object& target) const override;
  Common::BehaviourTrees::NodePtr ConstructRunToEnemy() override;
  bool TryToSpawnAgain() override;
};
