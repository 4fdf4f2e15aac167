// Toy soldiers, who shoot with foam darts. As monsters, they come only if somebody lets them:
//
//   MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName("ShootingEnemy"), .place =
//   here});
//
// An "AntiTankEnemy" shoots with shells that blow up. A "Soldier" goes with the player.
#pragma once

#include "combat/turret.h"
#include "mobs/monsters/enemy_mob.h"
#include "ports/factions.h"
#include "worlds/storage/chunk_records.h"

/// Runs up to the player, and shoots whoever is on his side. One who moves across isn't easily hit.
class ShootingEnemy : public EnemyMob {
 public:
  Gun gun{.shootMaxOffDegrees = 5};
  std::shared_ptr<engine::Template> grenadeTemplate;  // for a player behind cover
  int grenadesCount = 3;
  float afterGrenadeCooldown = 2.5f;  // seconds
  bool setRandomSuit = true;          // false leaves the soldier the look of its template
  Uniform uniform;                    // where there are no sides to have one
  DESCRIBE(ShootingEnemy, EnemyMob, gun, grenadeTemplate, grenadesCount, afterGrenadeCooldown,
           setRandomSuit, uniform)

  void Attack(const engine::Object* target) override;
  /// Sits down and waves a white flag.
  void Die() override;
  void OnStart() override;
  void OnPhysicsStep() override;

 protected:
  Common::BehaviourTrees::NodePtr ConstructAttackPlayer() override;
  Common::BehaviourTrees::NodePtr ConstructRunToEnemy() override;
  /// Nobody else is in the way.
  bool Reaches(const engine::Object& target) const override;
  void Blow(const engine::Object* target) override;

 private:
  void SetRandomSuit();
  bool ThrowsGrenade() const;
  void ThrowGrenade();
  engine::Object& Muzzle() const;

  engine::vec3 aimsAt_{0};
  bool isThrowing_ = false;  // in place of a shot
  double turnsToAimUntil_ = 0, nextGrenadeTime_ = 0;
};

/// Follows the player, and shoots at the soldiers and machines that are against him: never at him,
/// nor close past him. His world remembers him.
class Soldier : public ShootingEnemy, public Remembered {
 public:
  DESCRIBE(Soldier, ShootingEnemy)

  bool IsEnemy() const override { return false; }
  bool IsHuman() const override { return true; }
  bool IsTamed() const override { return true; }

  void Remember(Common::Model::Settings& record) const override;
  void Recall(const Common::Model::Settings& record) override;
  /// He comes along.
  bool Stays() const override { return true; }

 protected:
  Combat::Victims EnemySpottedCondition() const override;
  bool Reaches(const engine::Object& target) const override;
  Common::BehaviourTrees::NodePtr ConstructRunToEnemy() override;
  bool TryToSpawnAgain() override;
};
