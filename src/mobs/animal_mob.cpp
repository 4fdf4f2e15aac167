/*
 * Drives an animal with a behaviour tree assembled from `logic`, in which reactions to the player
 * or to a resource come first and wandering or waiting is the fallback. A hit interrupts the tree
 * and sends the mob fleeing for a few seconds, while a rider switches off the component, its
 * navigator and its colliders. `tamed` and `mountMode_` both suppress the flight, and `tamed` also
 * decides whether a lost mob may be put back into the world.
 */
#include "mobs/animal_mob.h"

#include "combat/loot.h"
#include "engine/bodies/colliders.h"
#include "mobs/following.h"
#include "mobs/horizontal.h"
#include "mobs/nodes.h"
#include "mobs/pets/pettable.h"
#include "mobs/pets/resource_nodes.h"
#include "mobs/voice.h"
#include "player/player.h"

using namespace Common::BehaviourTrees;
using engine::vec3;

REGISTER_COMPONENT(AnimalMob)

bool AnimalMob::CanBeDespawned(bool tamingAllowed) const {
  return !tamingAllowed || Owner().Get<Loot>() || !Owner().Get<Pettable>();
}

void AnimalMob::OnStart() {
  Mob::OnStart();
  Owner().SetPosition(Owner().Position() + engine::Up * spawnYOffset);
  // OnHurt reads Health without a null check, so it is registered only where there is one.
  if (auto* health = Owner().Get<Health>())
    health->onHitAction.Add(*this, [this](vec3 direction) { OnHurt(direction); });
}

void AnimalMob::OnHurt(vec3 direction) {
  // A hurt animal flees for FleeTime seconds, towards a point that is FleeDistance units away.
  constexpr float FleeTime = 3, FleeDistance = 12;
  if (auto* voice = Owner().Get<Voice>()) voice->Speak();
  const bool isDead = Owner().Get<Health>()->IsDead();
  if (isDead || tamed || mountMode_ || !navigator()) return DisableBehaviourTree(0);
  // Only the horizontal part of the hit counts. A blow from straight above leaves a zero vector,
  // and the mob then runs the way it faces.
  direction = engine::Normalized(Horizontal(direction));
  if (direction == vec3(0)) direction = Owner().Forward();
  navigator()->speed = runSpeed;
  navigator()->SetDestination(groundPosition() + FleeDistance * direction);
  // The tree must rest meanwhile, or its nodes could replace the destination set above. At the
  // default runSpeed of 5.5, the mob can cover 16.5 units in 3 seconds, enough for a straight run
  // of 12.
  DisableBehaviourTree(FleeTime);
}

Mob::Top AnimalMob::ConstructTopParallelNode() {
  auto top = Mob::ConstructTopParallelNode();
  // Each call of these lambdas makes a new node, so branches don't share one. They capture locals
  // by reference and must not outlive this method.
  auto pause = [&] { return Make<WaitNode>(wanderWaitFrom, wanderWaitTo); };
  auto chooseDestination = [&] {
    return Make<SetDestinationRandomNode>(*this, wanderDistanceFrom, wanderDistanceTo);
  };
  auto walk = [&] { return Make<GoToDestinationNode>(*this, wanderSpeed); };
  auto run = [&] { return Make<GoToDestinationNode>(*this, runSpeed); };
  auto wander = [&] { return Make<LoopNode>(pause(), chooseDestination(), walk()); };

  // A selector tries its children in order, so the fallback stands last. `logic` is read only
  // here, so a later change needs a newly built tree.
  switch (logic) {
    case AnimalLogic::WANDER:
      top->Add(Make<SelectorNode>(
          Make<SequenceNode>(
              Make<IsPlayerRushingPastNode>(*this, startleDistance),
              Make<LoopNode>(Make<SetDestinationAwayFromPlayer>(*this, 4.0f), run())),
          wander()));
      break;
    case AnimalLogic::WANDER_RUN_FROM_PLAYER:
      top->Add(Make<SelectorNode>(
          Make<SequenceNode>(
              Make<IsPlayerCloseNode>(*this, 4.0f),
              Make<LoopNode>(Make<SetDestinationAwayFromPlayer>(*this, 6.0f), run())),
          wander()));
      break;
    case AnimalLogic::WANDER_RUN_TO_PLAYER:
      // The sequence stops at the first child that fails: the mob approaches only if the player is
      // both close and still, and otherwise wanders.
      top->Add(Make<SelectorNode>(
          Make<SequenceNode>(Make<IsPlayerCloseNode>(*this, 10.0f), Make<IsPlayerStillNode>(*this),
                             Make<SetDestinationNearPlayer>(*this, 2.0f), run()),
          wander()));
      break;
    case AnimalLogic::FLY_AROUND:
      top->Add(Make<SelectorNode>(
          Make<SequenceNode>(
              Make<IsPlayerRushingPastNode>(*this, startleDistance),
              Make<LoopNode>(Make<SetDestinationAwayFromPlayer>(*this, 12.0f), run())),
          Make<SequenceNode>(Make<SelectorNode>(Make<OneUseNode>(), pause()), chooseDestination(),
                             walk())));
      break;
    case AnimalLogic::SWIM_AROUND:
      top->Add(Make<SelectorNode>(
          Make<SequenceNode>(Make<IsPlayerCloseNode>(*this, 9.0f), Make<IsPlayerStillNode>(*this),
                             Make<SetDestinationNearPlayer>(*this, 1.0f), walk()),
          Make<LoopNode>(Make<IsNotMovingNode>(*this), chooseDestination(), walk())));
      break;
    case AnimalLogic::FOLLOW_PLAYER:
      top->Add(
          Make<SelectorNode>(Make<CatchUpNode>(*this), Make<StandsBesidePlayerNode>(*this),
                             Make<SequenceNode>(Make<WaitNode>(1.0f, 2.0f),
                                                Make<SetDestinationBesidePlayer>(*this), run())));
      break;
    case AnimalLogic::RUN_TO_RESOURCE:
      if (!Owner().Get<Pettable>()) break;
      top->Add(Make<SelectorNode>(
          Make<SequenceNode>(Make<SetResourceDestinationNode>(*this),
                             Make<GoToResourceDestinationNode>(*this, runSpeed),
                             Make<IsResourceCloseNode>(*this)),
          Make<ResourceWaitNode>(*this, engine::Random::Range(resourceWaitFrom, resourceWaitTo))));
      break;
    case AnimalLogic::STAY_IN_PLACE:
      break;
  }
  return top;
}

bool AnimalMob::TryToSpawnAgain() {
  const Player* player = Player::get();
  // A tamed mob with neither a home nor a player to return to fails, too. Past this check,
  // `player` can't be null when `home` is empty.
  if (!tamed || !(home || player)) return false;
  Owner().SetPosition(home ? *home : player->Feet());
  return true;
}

void AnimalMob::SetMountMode(bool ridden) {
  mountMode_ = ridden;
  SetEnabled(!ridden);
  if (navigator()) navigator()->SetEnabled(!ridden);
  if (animator()) animator()->SetBool("walking", !ridden);
  // Earlier states aren't remembered: dismounting enables all these parts.
  for (auto* collider : Owner().GetAllInChildren<engine::Collider>()) collider->SetEnabled(!ridden);
  SetVelocity(engine::vec3(0));
}

// The voice sounds even if the animator lacks the gesture.
void AnimalMob::Speak(const char* gesture) const {
  Gesture(gesture);
  if (auto* voice = Owner().Get<Voice>()) voice->Speak();
}

void AnimalMob::Gesture(const char* name) const {
  if (animator() && animator()->HasParameter(name)) animator()->SetTrigger(name);
}

engine::Bounds AnimalMob::relativeBounds() const {
  engine::Bounds all;
  const engine::mat4 toBody = glm::inverse(Owner().Matrix());
  for (const auto* part : Owner().GetAllInChildren<engine::Renderer>()) {
    const engine::Bounds seen = part->WorldBounds().Transformed(toBody);
    // Empty boxes are skipped, since a union with one would stretch the result towards its
    // position. Without any visible part, the result stays a default Bounds.
    if (seen.size != vec3(0)) all = all.size == vec3(0) ? seen : all.Union(seen);
  }
  return all;
}
