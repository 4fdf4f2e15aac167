// The common leaves of mobs' behaviour trees: conditions and actions.
#pragma once

#include "mobs/mob.h"
#include "mobs/mob_navigator.h"
#include "mobs/tree/behaviour_tree.h"

namespace Common::BehaviourTrees {

/// The base class of leaves that act on a mob. The mob owns the tree, so it outlives the node.
class MobNode : public Node {
 public:
  explicit MobNode(Mob& mob) : mob(mob) {}

 protected:
  void Answer(bool yes) { status = yes ? Status::SUCCESS : Status::FAILURE; }
  Mob& mob;
};

/// The base class of expensive conditions. It calls Check only every `interval` seconds, and keeps
/// its status in between.
class OccasionalNode : public MobNode {
 public:
  OccasionalNode(Mob& mob, float interval) : MobNode(mob), interval_(interval) {}
  void Update() final;

 protected:
  virtual bool Check() = 0;

 private:
  float interval_;
  double nextCheckTime_ = 0;
};

// Perceiving and looking

/// Succeeds while the player is within `distance`, measured horizontally.
class IsPlayerCloseNode : public OccasionalNode {
 public:
  IsPlayerCloseNode(Mob& mob, float distance, float interval = 0.5f)
      : OccasionalNode(mob, interval), closeDistance_(distance) {}

 protected:
  bool Check() override;

 private:
  float closeDistance_;
};

/// Succeeds for a moment when the player runs past within `distance`, then fails for some seconds
/// while the mob calms down.
class IsPlayerRushingPastNode : public OccasionalNode {
 public:
  IsPlayerRushingPastNode(Mob& mob, float distance)
      : OccasionalNode(mob, 0.2f), distance_(distance) {}

 protected:
  bool Check() override;

 private:
  float distance_;
  double calmTime_ = 0;
};

/// Succeeds once the player has stood still for a second and a half.
class IsPlayerStillNode : public OccasionalNode {
 public:
  explicit IsPlayerStillNode(Mob& mob) : OccasionalNode(mob, 0.5f) {}

 protected:
  bool Check() override;
};

/// Succeeds while the player is nearer than `range`, with the height counted.
class IsPlayerInAttackRangeNode : public OccasionalNode {
 public:
  IsPlayerInAttackRangeNode(Mob& mob, float range) : OccasionalNode(mob, 0.5f), range_(range) {}

 protected:
  bool Check() override;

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

/// Turns the head to a random point every few seconds. Each mob has its own interval.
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

/// Stops the mob for good, by disabling its navigator.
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

// Moving

/// Sets the speed of the walk that an earlier node has started. With `waitToEndMoving` it is
/// RUNNING until the walk has ended; otherwise it succeeds at once.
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

/// Picks a destination in a random direction, between `nearest` and `farthest` units away. A mob
/// that has strayed from its home heads back.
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

/// Sends the mob to the point that lies `distanceFromPlayer` from the player, on the mob's side of
/// him.
class SetDestinationNearPlayer : public MobNode {
 public:
  SetDestinationNearPlayer(Mob& mob, float distanceFromPlayer)
      : MobNode(mob), distance_(distanceFromPlayer) {}
  void Update() override;

 private:
  float distance_;
};

/// Sets a destination about `goDistance` units further away from the player.
class SetDestinationAwayFromPlayer : public MobNode {
 public:
  SetDestinationAwayFromPlayer(Mob& mob, float goDistance) : MobNode(mob), distance_(goDistance) {}
  void Update() override;

 private:
  float distance_;
};

}  // namespace Common::BehaviourTrees
