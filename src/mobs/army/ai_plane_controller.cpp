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
  useGravity = false;
  EnemyMachine::OnStart();
  locksAt_ = engine::Clock::Time() + timeToLock;
  const Player* player = Player::get();
  center_ = player ? player->Feet() : groundPosition();
  ComeFrom(groundPosition() - center_);
}

/// High above the land, as far away from the player as it may be.
void AIPlaneController::ComeFrom(vec3 direction) {
  constexpr float Inside = 5;
  vec3 way = engine::Normalized(Horizontal(direction));
  if (way == vec3(0)) way = engine::Forward;
  vec3 place = center_ + (flyDistance - Inside) * way;
  place.y = FlightSystem::TopOfLand(place).value_or(center_.y) + patrolHeight;
  Owner().SetPosition(place);
  Owner().SetRotation(engine::LookRotation(Turned(-way, 40)));
}

bool AIPlaneController::TryToSpawnAgain() {
  ComeFrom(groundPosition() - center_);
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
  state_ = state;
  changedAt_ = engine::Clock::Time();
}

/// Out, to one side or the other, to have room for the next attack.
void AIPlaneController::TurnAway() {
  outwards_ = Turned(Owner().Forward(), engine::Random::Range(-40.0f, 40.0f));
  Change(AIState::TurnPosition);
}

void AIPlaneController::Think() {
  constexpr float Lost = 20, Bend = 16;      // beyond its leash; that it needs to turn round
  constexpr float OverHim = 9, Loaded = 40;  // wherever he stands or flies
  constexpr float Onwards = 40, Far = 60;
  constexpr double Interval = 0.25, Pause = 3, Patience = 5;
  const double now = engine::Clock::Time(), since = now - changedAt_;
  if (const Player* player = Player::get()) center_ = player->Feet();
  const vec3 here = groundPosition(), out = Horizontal(here - center_);
  const float away = glm::length(out), edge = flyDistance - Bend;
  if (away > flyDistance + Lost) return ComeFrom(out);

  if (now > looksAgain_) {
    looksAgain_ = now + Interval;
    target_ = FindTarget();
  }
  const bool attacks = state_ == AIState::Attacking && target_;
  if (state_ == AIState::Patrol && target_ && now > locksAt_ && since > Pause)
    TurnAway();
  else if (state_ == AIState::TurnPosition && away > edge)
    Change(engine::Random::Value() < attackRate ? AIState::Attacking : AIState::Patrol);
  else if (state_ == AIState::Attacking && since > Patience)
    Change(AIState::Patrol);
  else if (attacks && glm::length(Horizontal(MiddleOf(*target_) - here)) < attackRange / 3)
    TurnAway();

  flight_->above = attacks ? attackHeight : patrolHeight;
  flight_->lowest = center_.y + OverHim;
  flight_->ceiling = center_.y + Loaded;
  const bool strays = away > edge + 2 && glm::dot(out, Owner().Forward()) > 0;
  if (strays)
    flight_->positionTarget = center_;
  else if (state_ == AIState::Patrol)
    flight_->positionTarget = center_ + edge * Turned(engine::Normalized(out), Onwards);
  else if (state_ == AIState::TurnPosition)
    flight_->positionTarget = here + Far * outwards_;
  else
    flight_->positionTarget = target_ ? MiddleOf(*target_) : center_;
  const float farthest = attackRange * 0.6f;  // from there on it has no time to lose
  flight_->hurries = attacks && glm::distance(MiddleOf(*target_), here) > farthest;
  flight_->aimsAt.reset();
  if (attacks) ShootAt(*(flight_->aimsAt = MiddleOf(*target_)));
}

void AIPlaneController::ShootAt(vec3 point) {
  const vec3 way = engine::Normalized(point - barrel->Position());
  if (engine::Clock::Time() < shootsAgain_ ||
      glm::dot(way, flight_->Nose()) < std::cos(glm::radians(attackAngle)))
    return;
  shootsAgain_ = engine::Clock::Time() + 1 / shootingRateHz;
  gun.Shoot(*barrel, way, Victims(), &Owner());
}

// Its end

void AIPlaneController::Die() {
  if (flight_) flight_->Fall();
  EnemyMachine::Die();
}

bool AIPlaneController::HasCrashed() const {
  constexpr float Below = 0.6f;
  return Dunmarl::Standing::At(groundPosition() - engine::Up * Below) !=
         Dunmarl::Standing::Matter::Air;
}
