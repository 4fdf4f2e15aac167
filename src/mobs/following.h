// Keeps pets, friends and recruits near the player, each at a position of its own beside him. They
// stay out of the view of the camera behind him.
#pragma once

#include <optional>

#include "mobs/nodes.h"

class Player;

/// Right beside the player, or a few steps ahead of him.
enum class Beside { AtHisSide, InView };

/// Returns a free position near the player where the mob can stand. While the player flies, it is
/// on the ground or water below. None if the player is too high above both.
std::optional<engine::vec3> PositionBeside(const Player& player, const Mob& mob,
                                           Beside where = Beside::AtHisSide);

/// True if there is ground or water near the player, so that others can be brought to him.
bool CanBeReached(const Player& player);

/// Teleports the mob to the player at once. If there is no position to stand, it falls from the
/// player's feet.
void BringToPlayer(Mob& mob, const Player& player, Beside where = Beside::AtHisSide);

namespace Common::BehaviourTrees {

/// Teleports a mob that has fallen far behind to a position beside the player, and succeeds if it
/// did. The mob stays where it is while there is no ground near the player.
class CatchUpNode : public OccasionalNode {
 public:
  explicit CatchUpNode(Mob& mob) : OccasionalNode(mob, 1) {}

 protected:
  bool Check() override;
};

/// Succeeds while the mob is near the player and may stay there: not before the camera behind him,
/// and not within another mob. Where there is no better position, it may stay anywhere.
class StandsBesidePlayerNode : public OccasionalNode {
 public:
  explicit StandsBesidePlayerNode(Mob& mob) : OccasionalNode(mob, 0.5f) {}

 protected:
  bool Check() override;
};

/// Sends the mob to a position beside the player. If land is in its way there, the mob goes
/// straight towards him, since there is no pathfinding.
class SetDestinationBesidePlayer : public MobNode {
 public:
  using MobNode::MobNode;
  void Update() override;
};

}  // namespace Common::BehaviourTrees
