#include "mobs/army/ai_plane_controller.h"

#include "engine/core/clock.h"
#include "mobs/horizontal.h"
#include "mobs/nodes.h"
#include "player/player.h"
#include "voxel/core/standing.h"

using namespace Common::BehaviourTrees;
using engine::vec3;

REGISTER_COMPONENT(AIPlaneController)

namespace {
vec3 Turned(vec3 way, float degrees) { return engine::FromEuler({0, degrees, 0}) * way; }
}  // namespace

void AIPlaneController::OnStart() {
  flight_ = Owner().Get<FlightSystem>();
  if (flight_) flight_->AutoPilot = true;
  useGravity = false;
  EnemyMachine::OnStart();
  firstAttackTime_ = engine::Clock::Time() + TimeToLock;
  const Player* player = Player::get();
  battlePosition_ = player ? player->Feet() : groundPosition();
  ComeFrom(groundPosition() - battlePosition_);
}

/// High above the land, as far away from the player as it may be.
void AIPlaneController::ComeFrom(vec3 direction) {
  constexpr float Inside = 5;
  vec3 way = engine::Normalized(Horizontal(direction));
  if (way == vec3(0)) way = engine::Forward;
  vec3 place = battlePosition_ + (FlyDistance - Inside) * way;
  place.y = Autopilot::TopOfLand(place).value_or(battlePosition_.y) + patrolHeight;
  Owner().SetPosition(place);
  Owner().SetRotation(engine::LookRotation(Turned(-way, 40)));
}

bool AIPlaneController::TryToSpawnAgain() {
  ComeFrom(groundPosition() - battlePosition_);
  return true;
}

/// It only has to know when it dies: everything else is decided in its flight.
Mob::Top AIPlaneController::ConstructTopParallelNode() { return Mob::ConstructTopParallelNode(); }

void AIPlaneController::OnPhysicsStep() {
  EnemyMachine::OnPhysicsStep();
  if (const auto* health = Owner().Get<Health>(); flight_ && health && !health->IsDead()) Think();
}

// What it does

void AIPlaneController::Change(AIState state) {
  AIstate = state;
  stateChangeTime_ = engine::Clock::Time();
}

void AIPlaneController::TargetBehaviorCal() {
  constexpr float Still = 1e-3f, Climbs = 0.5f;  // units
  if (!target_) return;
  const vec3 moved = target_->Position() - std::exchange(lastTargetPosition_, target_->Position());
  targetHavior_ = glm::length(moved) < Still   ? TargetBehavior::Static
                  : std::abs(moved.y) > Climbs ? TargetBehavior::Flying
                                               : TargetBehavior::Moving;
}

/// It flies on past a target that stands still, and breaks away in any direction from one that
/// moves.
void AIPlaneController::turnPosition() {
  const float widest = targetHavior_ == TargetBehavior::Static ? 40 : 180;  // degrees
  directionTurn_ = Turned(Owner().Forward(), engine::Random::Range(-widest, widest));
  Change(AIState::TurnPosition);
}

void AIPlaneController::Think() {
  constexpr float Lost = 20, Bend = 16;         // beyond its leash; that it needs to turn round
  constexpr float OverPlayer = 9, Loaded = 40;  // wherever he stands or flies
  constexpr float Onwards = 40, Far = 60;
  constexpr double Interval = 0.25, Pause = 3, Patience = 5;
  const double now = engine::Clock::Time(), since = now - stateChangeTime_;
  if (const Player* player = Player::get()) battlePosition_ = player->Feet();
  const vec3 here = groundPosition(), out = Horizontal(here - battlePosition_);
  const float away = glm::length(out), edge = FlyDistance - Bend;
  if (away > FlyDistance + Lost) return ComeFrom(out);

  if (now > nextSearchTime_) {
    nextSearchTime_ = now + Interval;
    target_ = FindTarget();
  }
  TargetBehaviorCal();
  const bool attacks = AIstate == AIState::Attacking && target_;
  if (AIstate == AIState::Idle && away < FlyDistance)
    Change(AIState::Patrol);
  else if (AIstate == AIState::Patrol && target_ && now > firstAttackTime_ && since > Pause)
    turnPosition();
  else if (AIstate == AIState::TurnPosition && away > edge)
    Change(engine::Random::Range(0, 100) < AttackRate ? AIState::Attacking : AIState::Patrol);
  else if (AIstate == AIState::Attacking && since > Patience)
    Change(AIState::Patrol);
  else if (attacks && glm::length(Horizontal(MiddleOf(*target_) - here)) < attackRange / 3)
    turnPosition();

  Autopilot& pilot = flight_->autopilot;
  pilot.heightAboveLand = attacks ? attackHeight : patrolHeight;
  pilot.lowest = battlePosition_.y + OverPlayer;
  pilot.ceiling = battlePosition_.y + Loaded;
  const bool strays = away > edge + 2 && glm::dot(out, Owner().Forward()) > 0;
  if (strays || AIstate == AIState::Idle)
    pilot.PositionTarget = battlePosition_;
  else if (AIstate == AIState::Patrol)
    pilot.PositionTarget = battlePosition_ + edge * Turned(engine::Normalized(out), Onwards);
  else if (AIstate == AIState::TurnPosition)
    pilot.PositionTarget = here + Far * directionTurn_;
  else
    pilot.PositionTarget = target_ ? MiddleOf(*target_) : battlePosition_;
  const float farthest = attackRange * 0.6f;  // from there on it has no time to lose
  pilot.usesAttackSpeed = attacks && glm::distance(MiddleOf(*target_), here) > farthest;
  pilot.aimsAt.reset();
  if (attacks) shootTarget(*(pilot.aimsAt = MiddleOf(*target_)));
}

void AIPlaneController::shootTarget(vec3 point) {
  const vec3 way = engine::Normalized(point - barrel->Position());
  if (engine::Clock::Time() < nextShotTime_ ||
      glm::dot(way, flight_->Nose()) < std::cos(glm::radians(attackAngle)))
    return;
  nextShotTime_ = engine::Clock::Time() + 1 / shootingRateHz;
  gun.Shoot(*barrel, way, Victims(), &Owner());
}

// Its end

void AIPlaneController::Die() {
  if (flight_) flight_->autopilot.Fall();
  EnemyMachine::Die();
}

bool AIPlaneController::HasCrashed() const {
  constexpr float Below = 0.6f;
  return Dunmarl::Standing::At(groundPosition() - engine::Up * Below) !=
         Dunmarl::Standing::Matter::Air;
}
