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
vec3 Turned(vec3 direction, float degrees) {
  return engine::FromEuler({0, degrees, 0}) * direction;
}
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

/// Puts the plane into the air near the edge of its battle area, in `direction` from the player.
void AIPlaneController::ComeFrom(vec3 direction) {
  constexpr float EdgeMargin = 5;  // units from the edge of the battle area to the plane
  direction = engine::Normalized(Horizontal(direction));
  if (direction == vec3(0)) direction = engine::Forward;
  vec3 position = battlePosition_ + (FlyDistance - EdgeMargin) * direction;
  position.y = Autopilot::TopOfLand(position).value_or(battlePosition_.y) + patrolHeight;
  Owner().SetPosition(position);
  Owner().SetRotation(engine::LookRotation(Turned(-direction, 40)));
}

bool AIPlaneController::TryToSpawnAgain() {
  ComeFrom(groundPosition() - battlePosition_);
  return true;
}

/// The behaviour tree only handles the plane's death. Think makes all other decisions.
Mob::Top AIPlaneController::ConstructTopParallelNode() { return Mob::ConstructTopParallelNode(); }

void AIPlaneController::OnPhysicsStep() {
  EnemyMachine::OnPhysicsStep();
  if (const auto* health = Owner().Get<Health>(); flight_ && health && !health->IsDead()) Think();
}

// Decisions

void AIPlaneController::Change(AIState state) {
  AIstate = state;
  stateChangeTime_ = engine::Clock::Time();
}

void AIPlaneController::TargetBehaviorCal() {
  // A target that moves by less than MinMove units in a physics step stands still. One that rises
  // or sinks by more than MinClimb units in a step flies.
  constexpr float MinMove = 1e-3f, MinClimb = 0.5f;
  if (!target_) return;
  const vec3 moved = target_->Position() - std::exchange(lastTargetPosition_, target_->Position());
  targetHavior_ = glm::length(moved) < MinMove   ? TargetBehavior::Static
                  : std::abs(moved.y) > MinClimb ? TargetBehavior::Flying
                                                 : TargetBehavior::Moving;
}

/// Picks a random direction in which the plane flies away before its next attack. If the target
/// stands still, the plane flies on nearly straight ahead.
void AIPlaneController::turnPosition() {
  const float maxTurn = targetHavior_ == TargetBehavior::Static ? 40 : 180;  // degrees
  directionTurn_ = Turned(Owner().Forward(), engine::Random::Range(-maxTurn, maxTurn));
  Change(AIState::TurnPosition);
}

void AIPlaneController::Think() {
  constexpr float LostDistance = 20;  // units beyond FlyDistance at which the plane is brought back
  constexpr float TurnRadius = 16;    // units that the plane needs to turn round
  // The plane flies at a height between MinAbovePlayer and MaxAbovePlayer units above the player.
  constexpr float MinAbovePlayer = 9, MaxAbovePlayer = 40;
  constexpr float PatrolStep = 40;  // degrees between two patrol waypoints
  // Before an attack, the plane flies away towards a point that is this many units from it.
  constexpr float FlyOff = 60;
  // The plane searches for a target every Interval seconds, patrols for at least Pause seconds at a
  // time, and attacks for at most Timeout seconds at a time.
  constexpr double Interval = 0.25, Pause = 3, Timeout = 5;
  const double now = engine::Clock::Time(), since = now - stateChangeTime_;
  if (const Player* player = Player::get()) battlePosition_ = player->Feet();
  const vec3 here = groundPosition(), out = Horizontal(here - battlePosition_);
  const float distance = glm::length(out), edge = FlyDistance - TurnRadius;
  if (distance > FlyDistance + LostDistance) return ComeFrom(out);

  if (now > nextSearchTime_) {
    nextSearchTime_ = now + Interval;
    target_ = FindTarget();
  }
  TargetBehaviorCal();
  const bool attacks = AIstate == AIState::Attacking && target_;
  if (AIstate == AIState::Idle && distance < FlyDistance)
    Change(AIState::Patrol);
  else if (AIstate == AIState::Patrol && target_ && now > firstAttackTime_ && since > Pause)
    turnPosition();
  else if (AIstate == AIState::TurnPosition && distance > edge)
    Change(engine::Random::Range(0, 100) < AttackRate ? AIState::Attacking : AIState::Patrol);
  else if (AIstate == AIState::Attacking && since > Timeout)
    Change(AIState::Patrol);
  else if (attacks && glm::length(Horizontal(MiddleOf(*target_) - here)) < attackRange / 3)
    turnPosition();

  Autopilot& pilot = flight_->autopilot;
  pilot.heightAboveLand = attacks ? attackHeight : patrolHeight;
  pilot.lowest = battlePosition_.y + MinAbovePlayer;
  pilot.ceiling = battlePosition_.y + MaxAbovePlayer;
  const bool strays = distance > edge + 2 && glm::dot(out, Owner().Forward()) > 0;
  if (strays || AIstate == AIState::Idle)
    pilot.PositionTarget = battlePosition_;
  else if (AIstate == AIState::Patrol)
    pilot.PositionTarget = battlePosition_ + edge * Turned(engine::Normalized(out), PatrolStep);
  else if (AIstate == AIState::TurnPosition)
    pilot.PositionTarget = here + FlyOff * directionTurn_;
  else
    pilot.PositionTarget = target_ ? MiddleOf(*target_) : battlePosition_;
  // The plane flies at attack speed until it is this near to the target.
  const float approach = attackRange * 0.6f;
  pilot.usesAttackSpeed = attacks && glm::distance(MiddleOf(*target_), here) > approach;
  pilot.aimsAt.reset();
  if (attacks) shootTarget(*(pilot.aimsAt = MiddleOf(*target_)));
}

void AIPlaneController::shootTarget(vec3 point) {
  const vec3 direction = engine::Normalized(point - barrel->Position());
  if (engine::Clock::Time() < nextShotTime_ ||
      glm::dot(direction, flight_->Nose()) < std::cos(glm::radians(attackAngle)))
    return;
  nextShotTime_ = engine::Clock::Time() + 1 / shootingRateHz;
  gun.Shoot(*barrel, direction, Victims(), &Owner());
}

// Dying

void AIPlaneController::Die() {
  if (flight_) flight_->autopilot.Fall();
  EnemyMachine::Die();
}

bool AIPlaneController::HasCrashed() const {
  // The plane has crashed when there is anything but air this many units below it.
  constexpr float Below = 0.6f;
  return Dunmarl::Standing::At(groundPosition() - engine::Up * Below) !=
         Dunmarl::Standing::Matter::Air;
}
