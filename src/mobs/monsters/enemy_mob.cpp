/*
 * Makes a mob hunt and hit the player, civilians, soldiers and, if allowed, vehicles. Its
 * behaviour tree runs two branches side by side: an attack behind a cooldown, and a chase that
 * falls back to wandering. Attack only begins a blow; the routine WindUp halts the navigator,
 * waits, and lets DealHit test the reach again before it strikes. Aim, reach and damage all ask
 * VehicleAround, so they agree on whether a vehicle takes the blow.
 */
#include "mobs/monsters/enemy_mob.h"

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "mobs/horizontal.h"
#include "mobs/human_mob.h"
#include "mobs/monsters/enemy_nodes.h"
#include "mobs/voice.h"
#include "player/movement/player_controller.h"
#include "player/player.h"

using namespace Common::BehaviourTrees;
using engine::vec3;

REGISTER_COMPONENT(EnemyMob)

namespace {
/// Returns the vehicle that takes the hits aimed at `target`: the target itself if it is a vehicle,
/// or the vehicle that the player drives if the target is the player. Returns null if there is no
/// such vehicle, or if it has no Health.
const engine::Object* VehicleAround(const engine::Object& target) {
  const engine::Object* vehicle = Combat::IsPlayer(target) ? Combat::PlayersVehicle() : &target;
  return vehicle && vehicle->Get<Health>() && EnemyMob::IsVehicle(*vehicle) ? vehicle : nullptr;
}
}  // namespace

// Returns the player while it may be hunted, otherwise null. A player without Health still counts
// as prey; DealHit then pushes instead of wounding.
const Player* FindPrey() {
  const Player* player = Player::get();
  if (!player || !player->Running() || Combat::IsPlayerProtected()) return nullptr;
  const auto* health = player->Owner().GetInParents<Health>();
  return health && health->IsDead() ? nullptr : player;
}

void EnemyMob::OnStart() {
  if (auto* health = Owner().Get<Health>())
    health->onHitAction.Add(*this, [this](vec3) { Say(hurtSound); });
  Mob::OnStart();
}

void EnemyMob::Die() {
  StopRoutines();  // stops an attack that has begun, so that a dead mob hits nobody
  // This must follow StopRoutines: Mob::Die starts the routine that makes the body vanish, which
  // would otherwise be stopped as well.
  Mob::Die();
}

// Strikes the mob for all the health it has left, away from the player. Armoured mobs and those
// that aren't enemies ignore it. A player must exist.
void EnemyMob::OnDig() {
  const auto* health = Owner().Get<Health>();
  if (health && !health->IsDead() && IsEnemy() && !IsArmoured())
    Combat::Strike(Owner(), health->hp(), Owner().Position() - Player::get()->Feet());
}

void EnemyMob::Say(const std::shared_ptr<engine::Sound>& clip) {
  if (auto* voice = Owner().Get<Voice>()) voice->Say(clip);
}

// Targets

bool EnemyMob::IsCivilian(const engine::Object& object) {
  // Together with IsEnemySoldier this splits people without overlap: whoever has IFighting is
  // never a civilian. The parents are searched too, so a part of a body counts as its owner.
  return object.GetInParents<HumanMob>() && !object.GetInParents<IFighting>();
}
bool EnemyMob::IsEnemySoldier(const engine::Object& object) {
  return object.GetInParents<IFighting>() && !Combat::IsEnemy(object);
}
bool EnemyMob::IsVehicle(const engine::Object& object) {
  return object.GetInParents<DrivenVehicle>();
}

Combat::Victims EnemyMob::EnemySpottedCondition() const {
  // The setting is copied, so a predicate already handed out doesn't notice later changes to it.
  return [vehicles = allowDamagingVehicles](const engine::Object& object) {
    return IsCivilian(object) || IsEnemySoldier(object) || (vehicles && IsVehicle(object));
  };
}

float EnemyMob::GetDistanceMultiplier(const engine::Object& target) const {
  // The lowest product of this factor and the distance wins. A civilian at 5 units scores 5 and
  // beats the player at 3 units, who scores 6, and a soldier at 2 units, who also scores 6.
  return Combat::IsPlayer(target) ? 2.0f : IsEnemySoldier(target) ? 3.0f : 1.0f;
}

Combat::Victims EnemyMob::Victims() const {
  return [others = EnemySpottedCondition(), hunts = IsEnemy()](const engine::Object& object) {
    return (hunts && Combat::IsPlayer(object)) || others(object);
  };
}

// For a player who drives, this is the centre of the vehicle's bounds, not the player's own
// position.
vec3 EnemyMob::MiddleOf(const engine::Object& target) {
  const engine::Object* vehicle = VehicleAround(target);
  if (const auto* hull = vehicle ? vehicle->GetInChildren<engine::Collider>() : nullptr)
    return hull->WorldBounds().center;
  const auto* mob = target.GetInParents<Mob>();
  return mob ? mob->groundPosition() + engine::Up * (mob->Height() / 2) : target.Position();
}

bool EnemyMob::Reaches(const engine::Object& target) const {
  const vec3 there = MiddleOf(target);
  float between = glm::distance(Middle(), there);
  if (const engine::Object* vehicle = VehicleAround(target)) {
    const auto* hull = vehicle->GetInChildren<engine::Collider>();
    const vec3 size = hull ? hull->WorldBounds().size : vec3(0);
    // Measures to the hull rather than its centre, or a long vehicle would be out of reach even at
    // touching distance. With a hull 4 units long and 3 units away, 3 - 2 = 1 remains.
    between -= std::max(size.x, size.z) / 2;
  }
  return between <= attackRange && !Combat::IsLandBetween(Middle(), there);
}

const engine::Object* EnemyMob::FindTarget() const {
  const engine::Object* nearest = nullptr;
  float leastScore = INFINITY;
  auto consider = [&](const engine::Object& target) {
    const float score =
        GetDistanceMultiplier(target) * glm::distance(target.Position(), groundPosition());
    // On a tie the earlier candidate stays, so the player, who is considered last, loses it.
    if (score >= leastScore) return;
    leastScore = score;
    nearest = &target;
  };
  // The player is left out here and added below, because only FindPrey knows whether hunting is
  // allowed at the moment.
  for (const Health* victim : Combat::FindTargets(Middle(), attackRange, EnemySpottedCondition()))
    if (!victim->IsDead() && !Combat::IsPlayer(victim->Owner()) && Reaches(victim->Owner()))
      consider(victim->Owner());
  if (const Player* player = IsEnemy() ? FindPrey() : nullptr; player && Reaches(player->Owner()))
    consider(player->Owner());
  return nearest;
}

// Attacks

void EnemyMob::Attack(const engine::Object* target) {
  SetCooldown(afterAttackCooldown);
  if (animator()) animator()->SetTrigger("attack");
  Say(attackSound);
  StartRoutine(WindUp(target));
}

// The target is held in a Ref, as it may be destroyed during the wait; DealHit checks for null.
engine::Routine EnemyMob::WindUp(engine::Ref<const engine::Object> target) {
  constexpr float RecoverTime = 0.5f;  // seconds after the hit until the mob can walk again
  if (!navigator()) co_return;
  // The walk has to end before the navigator is switched off, or the mob would slide on at its
  // last velocity.
  navigator()->ForceEndMovement();
  navigator()->SetEnabled(false);
  co_await engine::Seconds(WIND_UP);
  DealHit(target);
  co_await engine::Seconds(RecoverTime);
  navigator()->SetEnabled(true);
}

void EnemyMob::DealHit(const engine::Object* target) {
  // The target can dodge by getting out of range or behind land during the wind-up.
  if (!target || !Reaches(*target)) return;
  // Height is left out, so a target on a slope is knocked back just as far as one on level ground.
  const vec3 direction = engine::Normalized(Horizontal(target->Position() - Owner().Position()));
  if (const engine::Object* vehicle = VehicleAround(*target))
    Combat::Strike(*vehicle, float(dmg), direction);
  else if (target->GetInParents<Health>())
    Combat::Strike(*target, float(dmg), direction);
  else if (auto* player = Player::get(); player && &player->Owner() == target)
    player->Push(4.0f * direction + 2.0f * engine::Up);  // in peaceful editions a hit only pushes
}

// The behaviour tree

Mob::Top EnemyMob::ConstructTopParallelNode() {
  auto top = Mob::ConstructTopParallelNode();
  auto wander =
      Make<LoopNode>(Make<WaitNode>(2.0f, 5.0f), Make<SetDestinationRandomNode>(*this, 2.0f, 6.0f),
                     Make<GoToDestinationNode>(*this, 1.0f));
  // Each branch asks first whether the mob is dead. If so, the selector is satisfied and neither
  // attacks nor walks.
  top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), ConstructAttackPlayer()));
  // Wandering comes last, so it gets its turn only when the chase fails.
  top->Add(Make<SelectorNode>(Make<IsDeadNode>(*this), ConstructRunToEnemy(), std::move(wander)));
  return top;
}

NodePtr EnemyMob::ConstructAttackPlayer() {
  auto cooldown = Make<CooldownNode>();
  // The tree owns the node and this is a plain pointer to it, taken before the move empties
  // `cooldown`. Each rebuilt tree sets it anew, so it must not be kept elsewhere.
  cooldownNode_ = cooldown.get();
  // The cooldown comes first, so no attack is tried until it has run out.
  return Make<SequenceNode>(std::move(cooldown), Make<AttackEnemiesInAttackRangeNode>(*this));
}

NodePtr EnemyMob::ConstructRunToEnemy() {
  return Make<SequenceNode>(Make<SetDestinationNearTargetEnemy>(*this),
                            Make<GoToDestinationNode>(*this, runSpeed, false));
}
