// Keeps pets, friends and recruits near the player.
#pragma once

#include <optional>

#include "mobs/nodes.h"
#include "voxel/core/standing.h"

class Player;

enum class Beside { Behind, InView };

/// A place a few steps from the player where a body of that size can stand. While the player flies,
/// it is on the ground or water below. None if the player is too high above both.
std::optional<engine::vec3> PlaceBeside(const Player& player, const Dunmarl::Standing::Body& body,
                                        Beside where = Beside::Behind);

/// Teleports the mob to the player at once. If there is no place to stand, it falls from the
/// player's feet.
void BringToPlayer(Mob& mob, const Player& player, Beside where = Beside::Behind);

namespace Common::BehaviourTrees {

/// Teleports a mob that has fallen far behind to a place behind the player, and succeeds if it did.
/// The mob stays where it is while there is no ground near the player.
class CatchUpNode : public OccasionalNode {
 public:
  explicit CatchUpNode(Mob& mob) : OccasionalNode(mob, 1) {}

 protected:
  bool Ask() override;
};

}  // namespace Common::BehaviourTrees
