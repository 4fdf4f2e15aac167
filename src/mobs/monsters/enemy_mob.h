// Who fights against the player. Each kind is a folder of content/mobs/, without a MobSpawnConfig,
// so that none lives in the wild. Whoever wants one, a wave or a block, lets it come:
//
//   auto zombie = MobsContainer::GetMobByName("Zombie");  // Spider, Ghost, Digger
//   Mob* mob = MobsManager::get()->Spawn({.kind = zombie, .place = ground});
//
//   for (const auto& mob : MobsManager::get()->spawnedMobs())
//     if (Combat::IsEnemy(mob->Owner())) ...  // all that live
//
// It goes with its chunk, as all creatures do, and leaves its Loot when it dies.
#pragma once

#include "combat/strike.h"
#include "engine/sound/sound.h"
#include "mobs/mob.h"
#include "player/hover/hover_action.h"

class EnemyMob : public Mob, public IFighting, public Removable {
 public:
  /// From the first sign of a blow to the blow itself: time to step back.
  static constexpr float WIND_UP = 0.4f;

  int dmg = 1;
  float runSpeed = 7;
  float attackRange = 2.5f;          // units, from its middle
  float afterAttackCooldown = 2.5f;  // seconds from one blow to the next
  /// Parked vehicles are targets, too. The one that the player drives always is.
  bool allowDamagingVehicles = false;
  std::shared_ptr<engine::Sound> attackSound, hurtSound;
  DESCRIBE(EnemyMob, Mob, dmg, runSpeed, attackRange, afterAttackCooldown, allowDamagingVehicles,
           attackSound, hurtSound)

  // The kinds of targets besides the player
  static bool IsCivilian(const engine::Object& object);
  /// True for a soldier who fights for the player, and so is an enemy to this mob.
  static bool IsEnemySoldier(const engine::Object& object);
  static bool IsVehicle(const engine::Object& object);

  /// The target in reach with the least distance times GetDistanceMultiplier; null if there is
  /// none.
  const engine::Object* FindTarget() const;
  /// Winds up for a blow. It hits the target, if there is one and it is still within reach then.
  virtual void Attack(const engine::Object* target);

  void Die() override;
  /// The player needs no weapon: who is dug away by day leaves its loot.
  void OnDig() override;
  void OnStart() override;

 protected:
  /// Whom it attacks besides the player.
  virtual Combat::Victims EnemySpottedCondition() const;
  /// How much farther away than it really is a target counts in FindTarget.
  virtual float GetDistanceMultiplier(const engine::Object& target) const;
  /// Whom its shots hurt, also when it is gone.
  Combat::Victims Victims() const;
  /// It can hit that one from where it stands.
  virtual bool Reaches(const engine::Object& target) const;
  /// What one aims at.
  static engine::vec3 MiddleOf(const engine::Object& target);
  engine::vec3 Middle() const { return groundPosition() + engine::Up * (Height() / 2); }

  Top ConstructTopParallelNode() override;
  virtual Common::BehaviourTrees::NodePtr ConstructAttackPlayer();
  virtual Common::BehaviourTrees::NodePtr ConstructRunToEnemy();
  /// The end of a wind-up. There may be nobody any more.
  virtual void Blow(const engine::Object* target);
  /// Takes that long until it can attack again.
  void SetCooldown(float seconds) { cooldownNode_->SetCooldown(seconds); }
  void Say(const std::shared_ptr<engine::Sound>& clip);

 private:
  engine::Routine WindUp(engine::Ref<const engine::Object> target);
  Common::BehaviourTrees::CooldownNode* cooldownNode_ = nullptr;  // in the tree
};

/// The player, as long as he can be hunted: alive, and on his feet somewhere.
const class Player* FindPrey();
