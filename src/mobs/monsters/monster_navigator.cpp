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

/// Below him or above him isn't there.
bool MonsterNavigator::HasArrived() const {
  return DistanceToDestination() < keepsAway &&
         std::abs(destination_.y - mob().groundPosition().y) < 1.5f;
}

bool MonsterNavigator::EndMovementCondition() const {
  return scent_ ? HasArrived() : MobNavigator::EndMovementCondition();
}

void MonsterNavigator::Face(vec3 point) {
  TurnTowards(engine::Normalized(Horizontal(point - mob().groundPosition())));
}

/// Wherever he goes, it looks at him.
void MonsterNavigator::OnPhysicsStep() {
  MobNavigator::OnPhysicsStep();
  if (!moving() && scent_) Face(destination_);
}

bool MonsterNavigator::IsBlocked(vec3 way, float height) const {
  const vec3 edge = mob().groundPosition() + way * (mob().Width() / 2 + 0.25f);
  return Standing::IsSolid(edge + engine::Up * height);
}
bool MonsterNavigator::IsBlocked(vec3 way) const {
  return IsBlocked(way, 0.3f) || IsBlocked(way, mob().Height() - 0.1f);
}

bool MonsterNavigator::IsAtWall() const {
  return moving() && scent_ && scent_->walls > 0 &&
         IsBlocked(engine::Normalized(Horizontal(scent_->next - mob().groundPosition())));
}

void MonsterNavigator::Smell() {
  constexpr float Interval = 0.2f, Near = 3;
  const double now = engine::Clock::Time();
  const vec3 here = mob().groundPosition();
  const bool isPast = scent_ && glm::length(Horizontal(next_ - here)) < 0.25f;
  if (now < smellsAgain_ && !isPast) return;
  smellsAgain_ = now + Interval;
  const Player* prey = FindPrey();
  const bool hunts = prey && glm::distance(prey->Feet(), destination_) < Near;
  if (const auto way = hunts ? Scent::Follow(here) : std::nullopt; way || !hunts || isPast)
    scent_ = way;
  next_ = scent_ ? Next(*scent_) : destination_;
  aside_ = Aside();
}

/// A pack doesn't walk as one.
vec3 MonsterNavigator::Aside() const {
  constexpr float Apart = 1.3f;
  vec3 aside{0};
  MobsManager* mobs = MobsManager::get();
  if (!mobs) return aside;
  for (const auto& other : mobs->spawnedMobs()) {
    if (!other || other == &mob()) continue;
    const vec3 between = Horizontal(mob().groundPosition() - other->groundPosition());
    if (const float far = glm::length(between); far < Apart && far > 0)
      aside += between / far * (1 - far / Apart);
  }
  return aside;
}

void MonsterNavigator::UpdateMovement() {
  Smell();
  if (!scent_) return MobNavigator::UpdateMovement();
  const vec3 way = engine::Normalized(Horizontal(next_ - mob().groundPosition()));
  const vec3 swerving = engine::Normalized(way + aside_);
  mob().SetVelocity(speed * swerving + engine::Up * mob().Velocity().y);
  TurnTowards(way);
}

void MonsterNavigator::UpdateJump() {
  constexpr float Step = 0.4f, Near = 1.3f;
  if (!scent_) return MobNavigator::UpdateJump();
  const vec3 between = scent_->next - mob().groundPosition();
  if (between.y > Step && glm::length(Horizontal(between)) < Near) Jump();
}

// Climbing

vec3 SpiderNavigator::Next(const Scent::Way& way) const {
  return way.walls > 0 ? destination_ : way.next;
}

void SpiderNavigator::UpdateJump() {
  const double now = engine::Clock::Time();
  const vec3 way = Horizontal(next_ - mob().groundPosition());
  if (now < lastHop_ + JUMP_BLOCK_DURATION || !IsBlocked(engine::Normalized(way))) return;
  lastHop_ = now;
  vec3 velocity = mob().Velocity();
  velocity.y = mob().jumpPower;
  mob().SetVelocity(velocity);
}

// Floating

void GhostNavigator::OnStart() { mob().useGravity = false; }

/// Straight to whom it sees.
vec3 GhostNavigator::Next(const Scent::Way& way) const {
  const bool sees = !Combat::IsLandBetween(mob().HeadPosition(), destination_ + engine::Up);
  return sees || way.walls > 0 ? destination_ : way.next;
}

/// Over what is in its way, and below what hangs there.
void GhostNavigator::UpdateMovement() {
  constexpr float Hovers = 0.3f;
  MonsterNavigator::UpdateMovement();
  vec3 velocity = mob().Velocity();
  const vec3 between = next_ - mob().groundPosition();
  const vec3 way = engine::Normalized(Horizontal(between));
  velocity.y = IsBlocked(way, 0.1f) ? speed
               : IsBlocked(way, mob().Height() + 0.1f)
                   ? -speed
                   : std::clamp((between.y + Hovers) * 2, -speed, speed);
  mob().SetVelocity(velocity);
}

void GhostNavigator::EndMovement() {
  MonsterNavigator::EndMovement();
  mob().SetVelocity(vec3(0));
}
