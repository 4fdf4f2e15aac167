/*
 * Steers a pet's trip to its dig spot through the shouldGoToResource flag of its ResourceSearch.
 * While the flag is set, the destination node succeeds; the closeness check clears it on arrival,
 * so that node fails from then on.
 */
#include "mobs/pets/resource_nodes.h"

#include "mobs/horizontal.h"
#include "mobs/pets/pettable.h"

namespace Common::BehaviourTrees {

void SetResourceDestinationNode::Update() {
  const ResourceSearch& search = mob.Owner().Get<Pettable>()->search();
  if (search.shouldGoToResource) mob.navigator()->SetDestination(search.position());
  Answer(search.shouldGoToResource);
}

bool IsResourceCloseNode::Check() {
  constexpr float MaxDistance = 2.5f;  // units from the resource at which the pet has reached it
  ResourceSearch& search = mob.Owner().Get<Pettable>()->search();
  const engine::vec3 toSpot = Horizontal(search.position() - mob.groundPosition());
  // Height doesn't count here: a spot 2 units away on the ground and 3 units higher is reached. At
  // exactly 2.5 units it isn't yet.
  if (glm::length(toSpot) >= MaxDistance) return false;
  search.shouldGoToResource = false;
  mob.Owner().SetRotation(engine::LookRotation(toSpot));
  mob.LookAt(search.position());
  return true;
}

ResourceWaitNode::ResourceWaitNode(Mob& mob, float cooldown)
    : MobNode(mob), endTime_(engine::Clock::Time() + cooldown) {
  mob.navigator()->ForceEndMovement();
}

void ResourceWaitNode::Update() {
  status = engine::Clock::Time() > endTime_ ? Status::SUCCESS : Status::RUNNING;
  if (status == Status::SUCCESS) mob.Owner().Get<Pettable>()->FollowPlayerMode();
}

}  // namespace Common::BehaviourTrees
