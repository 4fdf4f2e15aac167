/*
 * These nodes let a mob perceive the player, turn its head, stop and choose where to walk.
 * Conditions put SUCCESS or FAILURE into `status`; those built on OccasionalNode compute it in
 * Check and keep it between checks. The looking and destination nodes don't write `status` but
 * give orders to the mob or its navigator. A destination node therefore comes before
 * GoToDestinationNode, which sets the speed and can wait for the end of the walk. The conditions
 * about the player's pace share one static measurement.
 */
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

/// How the player moves. It is measured five times a second, once for all mobs.
struct PlayerPace {
  float speed = 0;  // units a second
  double stillSince = 0;

  // The first call after the interval measures, and the others get the stored result. A player who
  // moved 1 unit in 0.25 seconds has a speed of 4.
  static const PlayerPace& Of(const Player& player) {
    constexpr double Interval = 0.2;       // seconds between two measurements
    constexpr float StandingSpeed = 0.5f;  // units a second; a slower player counts as still
    static PlayerPace pace;
    const double now = Now(), elapsed = now - pace.measuredAt_;
    if (elapsed >= 0 && elapsed < Interval) return pace;
    const vec3 position = player.Owner().Position();
    // After a gap of more than a second, or if the clock has gone back, the old position says
    // nothing about the present pace. Speed and standing time then start from zero, so a lone
    // caller that asks less than once a second would never see the player move or stand still.
    const bool isNew = elapsed < 0 || elapsed > 1;
    pace.speed = isNew ? 0 : glm::length(Horizontal(position - pace.position_)) / float(elapsed);
    if (isNew || pace.speed > StandingSpeed) pace.stillSince = now;
    pace.measuredAt_ = now;
    pace.position_ = position;
    return pace;
  }

 private:
  double measuredAt_ = -1;
  vec3 position_{0};
};
}  // namespace

void OccasionalNode::Update() {
  if (Now() <= nextCheckTime_) return;
  // The first interval has a random length, so that a herd doesn't check in the same step.
  nextCheckTime_ = Now() + interval_ * (nextCheckTime_ == 0 ? engine::Random::Value() : 1);
  Answer(Check());
}

bool IsPlayerCloseNode::Check() {
  const Player* player = Player::get();
  // Height is dropped, so a player on a roof right above the mob counts as close.
  return player && glm::length(Horizontal(player->Feet() - mob.groundPosition())) < closeDistance_;
}

bool IsPlayerRushingPastNode::Check() {
  constexpr float MinSpeed = 3.5f;  // units a second; a slower player isn't rushing
  // After a player has rushed past, the node succeeds for FleeTime seconds. During the next
  // CalmTime seconds, the mob ignores players who rush past.
  constexpr double FleeTime = 1.5, CalmTime = 8;
  const Player* player = Player::get();
  if (!player) return false;
  // Read before the calm check, so that the measurements go on while the mob ignores the player.
  const float speed = PlayerPace::Of(*player).speed;
  // `calmTime_` is the end of both periods. After a rush at 10 it is 19.5: the node succeeds until
  // 11.5, wherever the player is by then, and fails until 19.5.
  if (Now() < calmTime_) return Now() < calmTime_ - CalmTime;
  if (speed < MinSpeed || glm::distance(player->Feet(), mob.groundPosition()) > distance_)
    return false;
  calmTime_ = Now() + FleeTime + CalmTime;
  return true;
}

bool IsPlayerStillNode::Check() {
  constexpr double MinTime = 1.5;  // seconds for which the player must have stood still
  const Player* player = Player::get();
  // `stillSince` moves along with the clock while the player walks, so it stays behind only once
  // he stands.
  return player && Now() > PlayerPace::Of(*player).stillSince + MinTime;
}

bool IsPlayerInAttackRangeNode::Check() {
  const Player* player = Player::get();
  return player && glm::distance(player->Feet(), mob.groundPosition()) < range_;
}

void IsPlayerNotInLineOfSight::Update() {
  using namespace engine;
  const Player* player = Player::get();
  if (!player) return Answer(false);
  const vec3 from = mob.groundPosition() + 0.3f * Up, to = player->Owner().Position();
  // Equal points would give the ray no direction.
  if (from == to) return Answer(false);
  const auto hit = Physics::Ray(from, to - from, glm::distance(from, to),
                                {Layer::Mask(Layer::Default), Triggers::Ignored, &mob.Owner()});
  // A ray that hits the player himself has found him in view. Land is tested separately from
  // objects.
  Answer((hit && !Combat::IsPlayer(*hit->object)) || Combat::IsLandBetween(from, to));
}

IsMobVisibleNode::IsMobVisibleNode(Mob& mob) : MobNode(mob) {
  for (auto* renderer : mob.Owner().GetAllInChildren<engine::Renderer>())
    if (!dynamic_cast<engine::ParticleSystem*>(renderer)) renderers_.emplace_back(*renderer);
}

void IsMobVisibleNode::Update() {
  // Renderers destroyed since the constructor collected them are skipped; with none left the node
  // fails.
  Answer(std::ranges::any_of(renderers_, [](const auto& one) { return one && one->InView(); }));
}

void LookAtObjectNode::Update() {
  if (target_) mob.LookAt(target_->Position());
}

void LookAtPlayerNode::Update() {
  if (const Player* player = Player::get()) mob.LookAt(player->Eyes().Position());
}

// `nextLook_` uses `interval_`, which must stay declared before it.
LookRandomlyNode::LookRandomlyNode(Mob& mob)
    : MobNode(mob), interval_(Range(2.0f, 5.0f)), nextLook_(Now() + Range(0.0f, interval_)) {}

void LookRandomlyNode::Update() {
  if (Now() <= nextLook_) return;
  nextLook_ = Now() + interval_;
  // The random offset is at most as long as the step forward, so the mob never looks behind
  // itself.
  mob.LookAt(mob.HeadPosition() + mob.Owner().Forward() + engine::Random::InsideUnitSphere());
}

void IsDeadNode::Update() {
  const auto* health = mob.Owner().Get<Health>();
  Answer(health && health->IsDead());
}

void StandInPlaceNode::Update() {
  // Once the navigator is disabled, further ticks do nothing.
  if (!mob.navigator() || !mob.navigator()->Enabled()) return;
  mob.navigator()->ForceEndMovement();
  mob.navigator()->SetEnabled(false);
}

void GoToDestinationNode::Update() {
  mob.navigator()->speed = speed_;
  status = mob.navigator()->moving() && waitToEndMoving_ ? Status::RUNNING : Status::SUCCESS;
}

void SetDestinationRandomNode::Update() {
  constexpr float MaxFromHome = 9;  // units from its home at which a mob turns back
  const vec3 here = mob.groundPosition();
  vec3 direction = RandomHeading();
  // The random part is shorter than the homeward one, so the mob strays at most about 45 degrees
  // from the way home.
  if (mob.home && glm::length(Horizontal(*mob.home - here)) > MaxFromHome)
    direction =
        engine::Normalized(engine::Normalized(Horizontal(*mob.home - here)) + direction * 0.7f);
  mob.navigator()->SetDestination(here + Range(nearest_, farthest_) * direction);
}

void SetDestinationRandomNearObjectNode::Update() {
  mob.navigator()->SetDestination(target_ + Range(nearest_, farthest_) * RandomHeading());
}

void SetDestinationNearPlayer::Update() {
  const Player* player = Player::get();
  if (!player) return;
  const vec3 feet = player->Feet();
  // A mob already nearer than `distance_` backs off: at 1 unit with a distance of 3, it walks 2
  // units away.
  mob.navigator()->SetDestination(feet +
                                  distance_ * engine::Normalized(mob.groundPosition() - feet));
}

void SetDestinationAwayFromPlayer::Update() {
  constexpr float Spread = 2;  // units by which the destination varies
  const Player* player = Player::get();
  if (!player) return;
  const vec3 here = mob.groundPosition();
  const vec3 away = engine::Normalized(Horizontal(here - player->Feet()));
  mob.navigator()->SetDestination(here + distance_ * away +
                                  Spread * Horizontal(engine::Random::InsideUnitSphere()));
}

}  // namespace Common::BehaviourTrees
