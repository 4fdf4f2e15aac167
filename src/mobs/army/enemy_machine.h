// The enemy's toy machines: "StationaryEnemy", "EnemyTank" and "EnemyPlane". They are spawned like
// any other enemy (mobs/monsters/enemy_mob.h).
#pragma once

#include "combat/turret.h"
#include "mobs/monsters/enemy_mob.h"

/// The base class of enemy war machines, such as tanks and planes. When one is beaten, its child
/// "crew" vanishes, and the machine explodes a moment later. The volume of its SoundSource follows
/// the distance to the camera.
class EnemyMachine : public EnemyMob {
 public:
  std::shared_ptr<engine::Template> puff;  // the effect in which the crew vanishes
  DESCRIBE(EnemyMachine, EnemyMob, puff)

  void Die() override;
  void OnStart() override;
  void OnFrame() override;

 protected:
  /// True if a beaten machine has hit the ground. It then explodes at once, instead of after
  /// `fallsFor` seconds.
  virtual bool HasCrashed() const { return false; }

 private:
  engine::Routine SmokeAndGo();
};

/// A machine that turns its Turret towards a target, and fires once it is aimed. It also attacks
/// parked vehicles.
class TurretEnemy : public EnemyMachine {
 public:
  DESCRIBE(TurretEnemy, EnemyMachine)

  void OnStart() override;

 protected:
  Common::BehaviourTrees::NodePtr ConstructAttackPlayer() override;
  /// Turns the turret towards the best target for one physics step, and fires once it is aimed.
  /// Returns false if there is no target.
  virtual bool Aim();
  Turret* turret() const { return turret_; }

 private:
  engine::Ref<Turret> turret_;
  engine::Ref<const engine::Object> target_;
  double nextSearchTime_ = 0;
};
