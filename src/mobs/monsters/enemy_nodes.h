// The behaviour tree leaves that only enemies use. The common ones are in mobs/nodes.h.
#pragma once

#include "combat/voxel_explosion.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/nodes.h"

namespace Common::BehaviourTrees {

/// Filters the objects around a mob, and succeeds if an enemy is among them. After a success it
/// keeps its answer for CHECK_INTERVAL seconds; after a failure it looks again in the next tick.
class FindEnemiesInAttackRangeNode : public MobNode {
 public:
  static constexpr float CHECK_INTERVAL = 0.5f;
  using Objects = std::vector<engine::Ref<const engine::Object>>;

  FindEnemiesInAttackRangeNode(Mob& mob, Combat::Victims enemyCondition,
                               std::function<Objects()> getSurroundingObjects)
      : MobNode(mob),
        enemyCondition_(std::move(enemyCondition)),
        getSurroundingObjects_(std::move(getSurroundingObjects)) {}
  void Update() override;

  Objects enemies;  // the objects that passed the filter in the last check

 private:
  Combat::Victims enemyCondition_;
  std::function<Objects()> getSurroundingObjects_;
  double nextCheckTime_ = -1;
};

/// Attacks the best target in reach (EnemyMob::FindTarget), and fails if there is none. It doesn't
/// check the cooldown: put a CooldownNode before it.
class AttackEnemiesInAttackRangeNode : public OccasionalNode {
 public:
  explicit AttackEnemiesInAttackRangeNode(EnemyMob& enemy)
      : OccasionalNode(enemy, 0.1f), enemy_(enemy) {}

 protected:
  bool Check() override;

 private:
  EnemyMob& enemy_;
};

/// Sends the mob towards the player. Fails while the player can't be hunted (FindPrey).
class SetDestinationNearTargetEnemy : public OccasionalNode {
 public:
  explicit SetDestinationNearTargetEnemy(Mob& mob) : OccasionalNode(mob, 0.2f) {}

 protected:
  bool Check() override;
};

/// Attacks the player without checking range or cooldown, and ignores other targets. Fails while
/// the player can't be hunted.
class ShootPlayerNode : public MobNode {
 public:
  explicit ShootPlayerNode(EnemyMob& enemy) : MobNode(enemy), enemy_(enemy) {}
  void Update() override;

 private:
  EnemyMob& enemy_;
};

/// Destroys the blocks around the mob without hurting anybody, and those below it too if it stands
/// above the player. Fails if there is nothing but stone and water.
class ExplodeNode : public MobNode {
 public:
  static constexpr float RANGE = 3;

  /// `effect` replaces the usual particles of an explosion; it may be null.
  ExplodeNode(Mob& mob, std::shared_ptr<engine::Template> effect)
      : MobNode(mob), explosion_{.effect = std::move(effect)} {}
  void Update() override;

 private:
  VoxelExplosion explosion_;
};

}  // namespace Common::BehaviourTrees
