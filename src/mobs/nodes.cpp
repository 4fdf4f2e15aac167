#include "mobs/nodes.h"

#include "combat/health.h"
#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "engine/graphics/particles.h"
#include "mobs/horizontal.h"
#include "player/player.h"

using engine::vec3;
using engine::Random::Range;

namespace Common::BehaviourTrees {

namespace {
double Now() { return engine::Clock::Time(); }
vec3 RandomHeading() { return engine::FromEuler({0, Range(0.0f, 360.0f), 0}) * engine::Forward; }

/// How the player moves, looked at some times a second for all creatures.
struct PlayersPace {
  float speed = 0;  // units a second
  double stillSince = 0;

  static const PlayersPace& Of(const Player& player) {
    constexpr double Interval = 0.2;
    constexpr float Still = 0.5f;
    static PlayersPace pace;
    const double now = Now(), passed = now - pace.at_;
    if (passed >= 0 && passed < Interval) return pace;
    const vec3 place = player.Owner().Position();
    const bool isNew = passed < 0 || passed > 1;
    pace.speed = isNew ? 0 : glm::length(Horizontal(place - pace.place_)) / float(passed);
    if (isNew || pace.speed > Still) pace.stillSince = now;
    pace.at_ = now;
    pace.place_ = place;
    return pace;
  }

 private:
  double at_ = -1;
  vec3 place_{0};
};
}  // namespace

void OccasionalNode::Update() {
  if (Now() <= nextCheckTime_) return;
  // At first at any time, so that a herd doesn't think all at once.
  nextCheckTime_ = Now() + interval_ * (nextCheckTime_ == 0 ? engine::Random::Value() : 1);
  Answer(Ask());
}

bool IsPlayerCloseNode::Ask() {
  const Player* player = Player::get();
  return player && glm::length(Horizontal(player->Feet() - mob.groundPosition())) < closeDistance_;
}

bool IsPlayerRushingPastNode::Ask() {
  constexpr float Rush = 3.5f;  // units a second
  constexpr double Flees = 1.5, Calms = 8;
  const Player* player = Player::get();
  if (!player) return false;
  const float speed = PlayersPace::Of(*player).speed;
  if (Now() < calmAgain_) return Now() < calmAgain_ - Calms;
  if (speed < Rush || glm::distance(player->Feet(), mob.groundPosition()) > distance_) return false;
  calmAgain_ = Now() + Flees + Calms;
  return true;
}

bool IsPlayerStillNode::Ask() {
  constexpr double Patience = 1.5;
  const Player* player = Player::get();
  return player && Now() > PlayersPace::Of(*player).stillSince + Patience;
}

bool IsPlayerInAttackRangeNode::Ask() {
  const Player* player = Player::get();
  return player && glm::distance(player->Feet(), mob.groundPosition()) < range_;
}

void IsPlayerNotInLineOfSight::Update() {
  using namespace engine;
  const Player* player = Player::get();
  if (!player) return Answer(false);
  const vec3 from = mob.groundPosition() + 0.3f * Up, to = player->Owner().Position();
  if (from == to) return Answer(false);
  const auto thing = Physics::Ray(from, to - from, glm::distance(from, to),
                                  {Layer::Mask(Layer::Default), Triggers::Ignored, &mob.Owner()});
  Answer((thing && !Combat::IsPlayer(*thing->object)) || Combat::IsLandBetween(from, to));
}

IsMobVisibleNode::IsMobVisibleNode(Mob& mob) : MobNode(mob) {
  for (auto* renderer : mob.Owner().GetAllInChildren<engine::Renderer>())
    if (!dynamic_cast<engine::ParticleSystem*>(renderer)) renderers_.emplace_back(*renderer);
}

void IsMobVisibleNode::Update() {
  Answer(std::ranges::any_of(renderers_, [](const auto& one) { return one && one->InView(); }));
}

void LookAtObjectNode::Update() {
  if (target_) mob.LookAt(target_->Position());
}

void LookAtPlayerNode::Update() {
  if (const Player* player = Player::get()) mob.LookAt(player->Eyes().Position());
}

LookRandomlyNode::LookRandomlyNode(Mob& mob)
    : MobNode(mob), interval_(Range(2.0f, 5.0f)), nextLook_(Now() + Range(0.0f, interval_)) {}

void LookRandomlyNode::Update() {
  if (Now() <= nextLook_) return;
  nextLook_ = Now() + interval_;
  mob.LookAt(mob.HeadPosition() + mob.Owner().Forward() + engine::Random::InsideUnitSphere());
}

void IsDeadNode::Update() {
  const auto* health = mob.Owner().Get<Health>();
  Answer(health && health->IsDead());
}

void StandInPlaceNode::Update() {
  if (!mob.navigator() || !mob.navigator()->Enabled()) return;
  mob.navigator()->ForceEndMovement();
  mob.navigator()->SetEnabled(false);
}

void GoToDestinationNode::Update() {
  mob.navigator()->speed = speed_;
  status = mob.navigator()->moving() && waitToEndMoving_ ? Status::RUNNING : Status::SUCCESS;
}

void SetDestinationRandomNode::Update() {
  constexpr float Strays = 9;
  const vec3 here = mob.groundPosition();
  vec3 way = RandomHeading();
  if (mob.home && glm::length(Horizontal(*mob.home - here)) > Strays)
    way = engine::Normalized(engine::Normalized(Horizontal(*mob.home - here)) + way * 0.7f);
  mob.navigator()->SetDestination(here + Range(nearest_, farthest_) * way);
}

void SetDestinationRandomNearObjectNode::Update() {
  mob.navigator()->SetDestination(target_ + Range(nearest_, farthest_) * RandomHeading());
}

void SetDestinationNearPlayer::Update() {
  const Player* player = Player::get();
  if (!player) return;
  const vec3 place = player->Feet();
  mob.navigator()->SetDestination(place +
                                  distance_ * engine::Normalized(mob.groundPosition() - place));
}

void SetDestinationAwayFromPlayer::Update() {
  constexpr float Spread = 2;
  const Player* player = Player::get();
  if (!player) return;
  const vec3 here = mob.groundPosition();
  const vec3 away = engine::Normalized(Horizontal(here - player->Feet()));
  mob.navigator()->SetDestination(here + distance_ * away +
                                  Spread * Horizontal(engine::Random::InsideUnitSphere()));
}

}  // namespace Common::BehaviourTrees
