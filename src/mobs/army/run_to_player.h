#pragma once

#include "combat/strike.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/monsters/monster_navigator.h"
#include "mobs/nodes.h"
#include "player/player.h"

namespace Common::BehaviourTrees {

/// The chase of a ranged enemy. It stops at its navigator's `keepsAway` while it can see the
/// player, and otherwise keeps approaching him.
class RunToPlayerNode : public OccasionalNode {
 public:
  explicit RunToPlayerNode(Mob& mob) : OccasionalNode(mob, 0.25f) {
    if (auto* navigator = dynamic_cast<MonsterNavigator*>(mob.navigator()))
      keepsAway_ = navigator->keepsAway;
  }

 protected:
  bool Check() override {
    constexpr float MinDistance = 1.5f;  // units; close enough to look around any corner
    const Player* player = FindPrey();
    auto* navigator = dynamic_cast<MonsterNavigator*>(mob.navigator());
    if (!player || !navigator) return false;
    const bool sees = !Combat::IsLandBetween(mob.HeadPosition(), player->Owner().Position());
    navigator->keepsAway = sees ? keepsAway_ : MinDistance;
    navigator->SetDestination(player->Feet());
    return true;
  }

 private:
  float keepsAway_ = 6;
};

}  // namespace Common::BehaviourTrees
