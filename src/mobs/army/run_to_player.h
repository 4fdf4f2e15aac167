#pragma once

#include "combat/strike.h"
#include "mobs/horizontal.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/monsters/monster_navigator.h"
#include "mobs/nodes.h"
#include "player/player.h"
#include "voxel/core/standing.h"

namespace Common::BehaviourTrees {

/// The chase of a ranged enemy. It stops at its navigator's `keepsAway` while it can see the
/// player, and otherwise keeps approaching him. If it is nearer than `tooNear`, it steps back, so
/// that the player can aim at it.
class RunToPlayerNode : public OccasionalNode {
 public:
  explicit RunToPlayerNode(Mob& mob, float tooNear = 0)
      : OccasionalNode(mob, 0.25f), tooNear_(tooNear) {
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
    stepsBack_ = sees && StepsBack(player->Feet());
    navigator->keepsAway = sees && !stepsBack_ ? keepsAway_ : MinDistance;
    navigator->SetDestination(player->Feet() + (stepsBack_ ? keepsAway_ + MinDistance : 0) *
                                                   AwayFrom(player->Feet()));
    return true;
  }

 private:
  engine::vec3 AwayFrom(engine::vec3 feet) const {
    return engine::Normalized(Horizontal(mob.groundPosition() - feet));
  }
  bool StepsBack(engine::vec3 feet) const {
    constexpr float Margin = 1;  // units short of `keepsAway` at which the enemy stops again
    const engine::vec3 here = mob.groundPosition();
    return glm::length(Horizontal(here - feet)) < (stepsBack_ ? keepsAway_ - Margin : tooNear_) &&
           Dunmarl::Standing::FloorAhead(here + AwayFrom(feet), mob.Room());
  }

  float tooNear_, keepsAway_ = 6;
  bool stepsBack_ = false;
};

}  // namespace Common::BehaviourTrees
