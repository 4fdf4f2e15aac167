// The behaviour-tree leaves with which a pet runs to its dig spot, waits there, and follows the
// player again. They need a Pettable on the mob.
#pragma once

#include "mobs/nodes.h"

namespace Common::BehaviourTrees {

/// Sends the pet to its dig spot. Fails once the pet has been there, or if there is no spot.
class SetResourceDestinationNode : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override;
};

/// Sets the navigator's speed and succeeds without waiting for the arrival.
class GoToResourceDestinationNode : public GoToDestinationNode {
 public:
  explicit GoToResourceDestinationNode(Mob& mob, float speed = 1)
      : GoToDestinationNode(mob, speed, false) {}
};

/// Succeeds when the pet has reached its dig spot, and turns it to face the spot.
class IsResourceCloseNode : public OccasionalNode {
 public:
  explicit IsResourceCloseNode(Mob& mob) : OccasionalNode(mob, 2) {}

 protected:
  bool Check() override;
};

/// Stops the pet when this node is constructed. Ticked `cooldown` seconds after that or later, it
/// makes the pet follow the player again; until then it is RUNNING.
class ResourceWaitNode : public MobNode {
 public:
  ResourceWaitNode(Mob& mob, float cooldown);
  void Update() override;

 private:
  double endTime_;
};

}  // namespace Common::BehaviourTrees
