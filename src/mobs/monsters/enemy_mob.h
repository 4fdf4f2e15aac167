// The base class of all mobs that fight. Each kind is a folder of content/mobs/ without a
// MobSpawnConfig, so none spawns in the wild. Waves and monster dens spawn them like this:
//
//   auto zombie = MobsContainer::GetMobByName("Zombie");  // Spider, Ghost, Digger
//   Mob* mob = MobsManager::get()->Spawn({.kind = zombie, .position = ground});
//
//   for (const auto& mob : MobsManager::get()->spawnedMobs())
//     if (Combat::IsEnemy(mob->Owner())) ...  // every enemy
//
// Like every mob, it despawns with its chunk and drops its Loot when it dies.
#pragma once

#include "combat/strike.h"
#include "engine/sound/sound.h"
#include "mobs/mob.h"
#include "player/hover/hover_action.h"

class EnemyMob : public Mob, public IFighting, public Removable {
 public:
  /// Seconds from the start of an attack to its hit, in which the player can step back.
  static constexpr float WIND_UP = 0.4f;

  int dmg = 1;
  float runSpeed = 7;
  float attackRange = 2.5f;  // the reach of an attack, measured from the middle of the mob's body
  float afterAttackCooldown = 2.5f;  // seconds from one attack to the next
  /// If true, the mob also attacks parked vehicles. The one that the player drives is always a
  /// target.
  bool allowDamagingVehicles = false;
  std::shared_ptr<engine::Sound> attackSound, hurtSound;
  DESCRIBE(EnemyMob, Mob, dmg, runSpeed, attackRange, afterAttackCooldown, allowDamagingVehicles,
           attackSound, hurtSound)

  // The kinds of targets besides the player
  static bool IsCivilian(const engine::Object& object);
  /// True if the object belongs to a soldier who fights for the player, and so is an enemy to
  /// hostile mobs.
  static bool IsEnemySoldier(const engine::Object& object);
  static bool IsVehicle(const engine::Object& object);

  /// The target in reach with the least distance times GetDistanceMultiplier; null if there is
  /// none.
  const engine::Object* FindTarget() const;
  /// Starts an attack and its cooldown. It hits after WIND_UP if `target` is still in reach;
  /// `target` may be null.
  virtual void Attack(const engine::Object* target);

  void Die() override;
  /// Digging at an enemy kills it unless it is armoured, so an unarmed player can get rid of it.
  void OnDig() override;
  void OnStart() override;

 protected:
  /// The filter for what the mob attacks besides the player.
  virtual Combat::Victims EnemySpottedCondition() const;
  /// The factor by which FindTarget multiplies the distance to `target`. A larger one gives the
  /// target a lower priority.
  virtual float GetDistanceMultiplier(const engine::Object& target) const;
  /// The filter for what the mob's shots damage; for a hostile mob that includes the player. It
  /// stays valid after the mob's death.
  Combat::Victims Victims() const;
  /// True if `target` is within attackRange and not behind terrain.
  virtual bool Reaches(const engine::Object& target) const;
  /// The point to aim at: the middle of the target, or of the vehicle that protects it.
  static engine::vec3 MiddleOf(const engine::Object& target);
  engine::vec3 Middle() const { return groundPosition() + engine::Up * (Height() / 2); }

  Top ConstructTopParallelNode() override;
  virtual Common::BehaviourTrees::NodePtr ConstructAttackPlayer();
  virtual Common::BehaviourTrees::NodePtr ConstructRunToEnemy();
  /// Deals the hit at the end of the wind-up. `target` is null if there was none or it is gone.
  virtual void DealHit(const engine::Object* target);
  /// Blocks the next attack for `seconds`.
  void SetCooldown(float seconds) { cooldownNode_->SetCooldown(seconds); }
  void Say(const std::shared_ptr<engine::Sound>& clip);

 private:
  engine::Routine WindUp(engine::Ref<const engine::Object> target);
  Common::BehaviourTrees::CooldownNode* cooldownNode_ = nullptr;  // owned by the behaviour tree
};

/// The player if enemies may hunt him; null while he is absent, dead or protected by another
/// screen.
const class Player* FindPrey();
