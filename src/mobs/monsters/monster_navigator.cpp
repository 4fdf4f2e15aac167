#include "mobs/monsters/monster_navigator.h"

#include "combat/strike.h"
#include "engine/core/clock.h"
#include "mobs/horizontal.h"
#include "mobs/monsters/enemy_mob.h"
#include "mobs/spawning/mobs_manager.h"
#include "player/player.h"
#include "voxel/core/standing.h"

namespace Standing = Dunmarl::Standing;
using engine::vec3;

REGISTER_COMPONENT(MonsterNavigator)
REGISTER_COMPONENT(SpiderNavigator)
REGISTER_COMPONENT(GhostNavigator)

void MonsterNavigator::SetDestination(vec3 point) {
  destination_ = point;
  if (!HasArrived()) StartMovement();
}

/// A monster right above or below its destination, on another floor of a house, hasn't arrived.
bool MonsterNavigator::HasArrived() const {
  return DistanceToDestination() < keepsAway &&
         std::abs(destination_.y - mob().groundPosition().y) < 1.5f;
}

bool MonsterNavigator::EndMovementCondition() const {
  return path_ ? HasArrived() : MobNavigator::EndMovementCondition();
}

void MonsterNavigator::Face(vec3 point) {
  TurnTowards(engine::Normalized(Horizontal(point - mob().groundPosition())));
}

/// Keeps a monster that has arrived facing the player.
void MonsterNavigator::OnPhysicsStep() {
  MobNavigator::OnPhysicsStep();
  if (!moving() && path_) Face(destination_);
}

bool MonsterNavigator::IsBlocked(vec3 direction, float height) const {
  const vec3 edge = mob().groundPosition() + direction * (mob().Width() / 2 + 0.25f);
  return Standing::IsSolid(edge + engine::Up * height);
}
bool MonsterNavigator::IsBlocked(vec3 direction) const {
  return IsBlocked(direction, 0.3f) || IsBlocked(direction, mob().Height() - 0.1f);
}

bool MonsterNavigator::IsAtWall() const {
  if (!moving() || !path_ || path_->walls == 0) return false;
  const bool isAboveOrBelow = DistanceToDestination() < 1.5f;
  return isAboveOrBelow ||
         IsBlocked(engine::Normalized(Horizontal(path_->next - mob().groundPosition())));
}

void MonsterNavigator::UpdatePath() {
  constexpr float Interval = 0.2f;  // seconds between two updates of the path
  // A monster hunts the player if its destination is within this many units of him.
  constexpr float HuntDistance = 3;
  const double now = engine::Clock::Time();
  const vec3 here = mob().groundPosition();
  const bool isPast = path_ && glm::length(Horizontal(waypoint_ - here)) < 0.25f;
  if (now < nextPathUpdate_ && !isPast) return;
  nextPathUpdate_ = now + Interval;
  const Player* prey = FindPrey();
  const bool hunts = prey && glm::distance(prey->Feet(), destination_) < HuntDistance;
  if (const auto path = hunts ? Scent::Follow(here) : std::nullopt; path || !hunts || isPast)
    path_ = path;
  waypoint_ = path_ ? NextWaypoint(*path_) : destination_;
  separation_ = Separation();
}

/// Returns a vector that points away from nearby mobs, so that a pack doesn't walk in one spot.
vec3 MonsterNavigator::Separation() const {
  // A monster keeps away from mobs that are nearer than this many units.
  constexpr float Spacing = 1.3f;
  vec3 separation{0};
  MobsManager* mobs = MobsManager::get();
  if (!mobs) return separation;
  for (const auto& other : mobs->spawnedMobs()) {
    if (!other || other == &mob()) continue;
    const vec3 between = Horizontal(mob().groundPosition() - other->groundPosition());
    if (const float distance = glm::length(between); distance < Spacing && distance > 0)
      separation += between / distance * (1 - distance / Spacing);
  }
  return separation;
}

void MonsterNavigator::UpdateMovement() {
  UpdatePath();
  if (!path_) return MobNavigator::UpdateMovement();
  const vec3 forward = engine::Normalized(Horizontal(waypoint_ - mob().groundPosition()));
  const vec3 direction = engine::Normalized(forward + separation_);
  mob().SetVelocity(speed * direction + engine::Up * mob().Velocity().y);
  TurnTowards(forward);
}

void MonsterNavigator::UpdateJump() {
  // The monster jumps if the next cell of its path is more than MinStep units higher and less than
  // JumpDistance units away.
  constexpr float MinStep = 0.4f, JumpDistance = 1.3f;
  if (!path_) return MobNavigator::UpdateJump();
  const vec3 between = path_->next - mob().groundPosition();
  if (between.y > MinStep && glm::length(Horizontal(between)) < JumpDistance) Jump();
}

// Climbing

vec3 SpiderNavigator::NextWaypoint(const Scent::Path& path) const {
  return path.walls > 0 ? destination_ : path.next;
}

void SpiderNavigator::UpdateJump() {
  const double now = engine::Clock::Time();
  const vec3 direction = Horizontal(waypoint_ - mob().groundPosition());
  if (now < lastHop_ + JUMP_BLOCK_DURATION || !IsBlocked(engine::Normalized(direction))) return;
  lastHop_ = now;
  vec3 velocity = mob().Velocity();
  velocity.y = mob().jumpPower;
  mob().SetVelocity(velocity);
}

// Floating

void GhostNavigator::OnStart() { mob().useGravity = false; }

/// A ghost flies straight to a player whom it sees.
vec3 GhostNavigator::NextWaypoint(const Scent::Path& path) const {
  const bool sees = !Combat::IsLandBetween(mob().HeadPosition(), destination_ + engine::Up);
  return sees || path.walls > 0 ? destination_ : path.next;
}

/// Rises over blocks in its way, and sinks below blocks at the height of its head.
void GhostNavigator::UpdateMovement() {
  constexpr float HoverHeight = 0.3f;  // units by which the ghost floats above its path
  MonsterNavigator::UpdateMovement();
  vec3 velocity = mob().Velocity();
  const vec3 between = waypoint_ - mob().groundPosition();
  const vec3 direction = engine::Normalized(Horizontal(between));
  velocity.y = IsBlocked(direction, 0.1f) ? speed
               : IsBlocked(direction, mob().Height() + 0.1f)
                   ? -speed
                   : std::clamp((between.y + HoverHeight) * 2, -speed, speed);
  mob().SetVelocity(velocity);
}

void GhostNavigator::EndMovement() {
  MonsterNavigator::EndMovement();
  mob().SetVelocity(vec3(0));
}
