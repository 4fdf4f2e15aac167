/*
 * Each leaf looks up its target or surroundings, acts on what it finds and answers with success or
 * failure. The attacking and chasing leaves ask FindTarget or FindPrey anew at every check, so
 * they hold no target between ticks.
 */
#include "mobs/monsters/enemy_nodes.h"

#include "player/player.h"

namespace Common::BehaviourTrees {

void FindEnemiesInAttackRangeNode::Update() {
  // Returning without an answer leaves both the last success and `enemies` as they were, so
  // entries can be out of date.
  if (engine::Clock::Time() <= nextCheckTime_) return;
  enemies = getSurroundingObjects_();
  std::erase_if(enemies, [&](const auto& object) { return !object || !enemyCondition_(*object); });
  Answer(!enemies.empty());
  if (!enemies.empty()) nextCheckTime_ = engine::Clock::Time() + CHECK_INTERVAL;
}

bool AttackEnemiesInAttackRangeNode::Check() {
  const engine::Object* target = enemy_.FindTarget();
  if (target) enemy_.Attack(target);
  return target;
}

bool SetDestinationNearTargetEnemy::Check() {
  const Player* prey = FindPrey();
  if (prey) mob.navigator()->SetDestination(prey->Feet());
  return prey;
}

void ShootPlayerNode::Update() {
  const Player* prey = FindPrey();
  if (prey) enemy_.Attack(&prey->Owner());
  Answer(prey);
}

void ExplodeNode::Update() {
  const Player* player = Player::get();
  const engine::vec3 position = mob.groundPosition();
  // With the player's feet at 10, the mob must be higher than 11.
  const bool isAbove = player && position.y > player->Feet().y + 1;
  Answer(VoxelExplosion::ExplodeTerrain(position, RANGE, {.down = isAbove}));
  // The effects play even if the node has just failed.
  explosion_.PlayEffects(position);
}

}  // namespace Common::BehaviourTrees
