// Toy machines that fight against the player. Each has somebody who works it, and comes as all
// monsters do: "StationaryEnemy", "EnemyTank", "EnemyPlane".
#pragma once

#include "combat/turret.h"
#include "mobs/monsters/enemy_mob.h"

/// Nobody is hurt in it: its "crew" is gone in a puff when it is beaten, and it smokes on until it
/// ends in stars. Its SoundSource hums, the louder the nearer it is.
class EnemyMachine : public EnemyMob {
 public:
  std::shared_ptr<engine::Template> puff;  // that its crew leaves
  DESCRIBE(EnemyMachine, EnemyMob, puff)

  void Die() override;
  void OnStart() override;
  void OnFrame() override;

 protected:
  /// A beaten one goes off now, and not only after `fallsFor`.
  virtual bool HasCrashed() const { return false; }

 private:
  engine::Routine SmokeAndGo();
};

/// Turns its Turret to the nearest target, and shoots once it looks there. Who keeps running around
/// it is hard to follow.
class TurretEnemy : public EnemyMachine {
 public:
  DESCRIBE(TurretEnemy, EnemyMachine)

  void OnStart() override;

 protected:
  Common::BehaviourTrees::NodePtr ConstructAttackPlayer() override;
  /// Each step. False without a target.
  virtual bool Aim();
  Turret* turret() const { return turret_; }

 private:
  engine::Ref<Turret> turret_;
  engine::Ref<const engine::Object> target_;
  double nextSearchTime_ = 0;
};
