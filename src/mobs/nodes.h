// What creatures ask and do: the leaves of their trees.
#pragma once

#include "mobs/mob.h"
#include "mobs/mob_navigator.h"
#include "mobs/tree/behaviour_tree.h"

namespace Common::BehaviourTrees {

/// Base of whatever acts for a creature, which owns the tree and outlives it.
class MobNode : public Node {
 public:
  explicit MobNode(Mob& mob) : mob(mob) {}

 protected:
  void Answer(bool yes) { status = yes ? Status::SUCCESS : Status::FAILURE; }
  Mob& mob;
};

/// A question whose answer holds for a while, because it costs something.
class OccasionalNode : public MobNode {
 public:
  OccasionalNode(Mob& mob, float interval) : MobNode(mob), interval_(interval) {}
  void Update() final;

 protected:
  virtual bool Ask() = 0;

 private:
  float interval_;
  double nextCheckTime_ = 0;
};

// Looking

/// Along the ground.
class IsPlayerCloseNode : public OccasionalNode {
 public:
  IsPlayerCloseNode(Mob& mob, float distance, float interval = 0.5f)
      : OccasionalNode(mob, interval), closeDistance_(distance) {}

 protected:
  bool Ask() override;

 private:
  float closeDistance_;
};

/// He comes past quickly, right beside it. Not again before it has calmed down.
class IsPlayerRushingPastNode : public OccasionalNode {
 public:
  IsPlayerRushingPastNode(Mob& mob, float distance)
      : OccasionalNode(mob, 0.2f), distance_(distance) {}

 protected:
  bool Ask() override;

 private:
  float distance_;
  double calmAgain_ = 0;
};

/// For a while now: he is no danger.
class IsPlayerStillNode : public OccasionalNode {
 public:
  explicit IsPlayerStillNode(Mob& mob) : OccasionalNode(mob, 0.5f) {}

 protected:
  bool Ask() override;
};

/// Succeeds while the player is nearer than `range`, with the height counted.
class IsPlayerInAttackRangeNode : public OccasionalNode {
 public:
  IsPlayerInAttackRangeNode(Mob& mob, float range) : OccasionalNode(mob, 0.5f), range_(range) {}

 protected:
  bool Ask() override;

 private:
  float range_;
};

/// Succeeds while blocks or a solid object hide the player from the mob.
class IsPlayerNotInLineOfSight : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override;
};

/// Succeeds while a camera sees a part of the mob; its particles don't count.
class IsMobVisibleNode : public MobNode {
 public:
  explicit IsMobVisibleNode(Mob& mob);
  void Update() override;

 private:
  std::vector<engine::Ref<engine::Renderer>> renderers_;
};

/// Turns the mob's head towards the target. Without a target it does nothing.
class LookAtObjectNode : public MobNode {
 public:
  using MobNode::MobNode;
  void SetTarget(const engine::Object* target) { target_ = target; }
  void Update() override;

 private:
  engine::Ref<const engine::Object> target_;
};

class LookAtPlayerNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override;
};

/// Each looks around at its own pace.
class LookRandomlyNode : public MobNode {
 public:
  explicit LookRandomlyNode(Mob& mob);
  void Update() override;

 private:
  float interval_;
  double nextLook_;
};

// Dying

class IsDeadNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override;
};

class StandInPlaceNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override;
};

class DieNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override { mob.Die(); }
};

// Going

/// Sets the pace, and waits for the end of the way unless it is told not to.
class GoToDestinationNode : public MobNode {
 public:
  GoToDestinationNode(Mob& mob, float speed, bool waitToEndMoving = true)
      : MobNode(mob), speed_(speed), waitToEndMoving_(waitToEndMoving) {}
  void Update() override;

 private:
  float speed_;
  bool waitToEndMoving_;
};

class IsNotMovingNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override { Answer(!mob.navigator()->moving()); }
};

/// Back to the others, if it strayed too far from home.
class SetDestinationRandomNode : public MobNode {
 public:
  SetDestinationRandomNode(Mob& mob, float nearest, float farthest)
      : MobNode(mob), nearest_(nearest), farthest_(farthest) {}
  void Update() override;

 private:
  float nearest_, farthest_;
};

/// Picks a destination between `nearest` and `farthest` units from a fixed point.
class SetDestinationRandomNearObjectNode : public MobNode {
 public:
  SetDestinationRandomNearObjectNode(Mob& mob, engine::vec3 target, float nearest, float farthest)
      : MobNode(mob), target_(target), nearest_(nearest), farthest_(farthest) {}
  void Update() override;

 private:
  engine::vec3 target_;
  float nearest_, farthest_;
};

/// So far before the player, on the creature's own side.
class SetDestinationNearPlayer : public MobNode {
 public:
  SetDestinationNearPlayer(Mob& mob, float distanceFromPlayer)
      : MobNode(mob), distance_(distanceFromPlayer) {}
  void Update() override;

 private:
  float distance_;
};

class SetDestinationAwayFromPlayer : public MobNode {
 public:
  SetDestinationAwayFromPlayer(Mob& mob, float goDistance) : MobNode(mob), distance_(goDistance) {}
  void Update() override;

 private:
  float distance_;
};

}  // namespace Common::BehaviourTrees
