#include "mobs/pets/resource_nodes.h"

#include "mobs/horizontal.h"
#include "mobs/pets/pettable.h"

namespace Common::BehaviourTrees {

void SetResourceDestinationNode::Update() {
  const ResourceSearch& search = mob.Owner().Get<Pettable>()->search();
  if (search.shouldGoToResource) mob.navigator()->SetDestination(search.place());
  Answer(search.shouldGoToResource);
}

bool IsResourceCloseNode::Ask() {
  constexpr float Close = 2.5f;
  ResourceSearch& search = mob.Owner().Get<Pettable>()->search();
  const engine::vec3 way = Horizontal(search.place() - mob.groundPosition());
  if (glm::length(way) >= Close) return false;
  search.shouldGoToResource = false;
  mob.Owner().SetRotation(engine::LookRotation(way));
  mob.LookAt(search.place());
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
