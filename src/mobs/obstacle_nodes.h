// Behaviour-tree leaves that find obstacles with raycasts and steer around them:
//
//   Make<SequenceNode>(Make<ShouldAvoidObstacle>(mob, 5.0f), Make<AvoidObstacle>(mob, 8.0f),
//                      Make<GoToDestinationNode>(mob, speed));
//
// Each `range` is the length of the rays. Neither the player nor the mob itself is an obstacle.
#pragma once

#include "mobs/nodes.h"

namespace Common::BehaviourTrees {

/// Checks every `interval` seconds whether a block stands right in front of the mob. It fails on
/// all ticks between two checks, so that what follows it runs at most that often.
class IsObstacleAheadNode : public MobNode {
 public:
  IsObstacleAheadNode(Mob& mob, float interval) : MobNode(mob), checkInterval_(interval) {}
  void Update() override;

 private:
  float checkInterval_;
  double nextCheckTime_ = 0;
};

/// Succeeds when something solid is within `range` straight ahead of the mob.
class IsObstacleAhead : public MobNode {
 public:
  IsObstacleAhead(Mob& mob, float range) : MobNode(mob), range_(range) {}
  void Update() override;

 private:
  float range_;
};

/// Succeeds when the first `range` units of the straight line to the player are free.
class CanGoToPlayer : public MobNode {
 public:
  CanGoToPlayer(Mob& mob, float range) : MobNode(mob), range_(range) {}
  void Update() override;

 private:
  float range_;
};

/// Succeeds from the moment that an obstacle is ahead until the line to the player is free again.
class ShouldAvoidObstacle : public MobNode {
 public:
  ShouldAvoidObstacle(Mob& mob, float range)
      : MobNode(mob), isObstacleAheadNode_(mob, range), canGoToPlayerNode_(mob, range) {}
  void Update() override;

 private:
  IsObstacleAhead isObstacleAheadNode_;
  CanGoToPlayer canGoToPlayerNode_;
  bool isAvoidanceOn_ = false;
};

/// Sets a destination `range` units ahead, turned a little towards the side with more room. Tick it
/// in every physics step. The range must be more than 2.
class AvoidObstacle : public MobNode {
 public:
  AvoidObstacle(Mob& mob, float range) : MobNode(mob), range_(range) {}
  void Update() override;

 private:
  float range_;
};

}  // namespace Common::BehaviourTrees
