// Behaviour-tree leaves that start an enemy's attack. Both always succeed.
#pragma once

#include "mobs/monsters/enemy_mob.h"
#include "mobs/nodes.h"
#include "player/player.h"

namespace Common::BehaviourTrees {

/// Attacks without a target, for an enemy that fires straight ahead.
class AttackAheadNode : public MobNode {
 public:
  explicit AttackAheadNode(EnemyMob& enemy) : MobNode(enemy) {}
  void Update() override { static_cast<EnemyMob&>(mob).Attack(nullptr); }
};

/// Attacks the player without checking the range; put an IsPlayerInAttackRangeNode before it.
class AttackPlayerNode : public MobNode {
 public:
  explicit AttackPlayerNode(EnemyMob& enemy) : MobNode(enemy) {}
  void Update() override {
    if (const Player* player = Player::get()) static_cast<EnemyMob&>(mob).Attack(&player->Owner());
  }
};

}  // namespace Common::BehaviourTrees
