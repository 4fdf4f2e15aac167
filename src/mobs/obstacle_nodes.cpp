#include "mobs/obstacle_nodes.h"

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "player/player.h"

using engine::vec3;

namespace Common::BehaviourTrees {

namespace {
vec3 RayStart(const Mob& mob) { return mob.groundPosition() + 0.5f * engine::Up; }

/// Returns the distance to the first obstacle in that direction, or none if there is none within
/// `range`.
std::optional<float> DistanceToObstacle(const Mob& mob, vec3 direction, float range) {
  using namespace engine;
  if (direction == vec3(0)) return std::nullopt;
  const auto hit = Physics::Ray(RayStart(mob), direction, range,
                                {~Layer::Mask(Layer::Nothing), Triggers::Ignored, &mob.Owner()});
  if (!hit || Combat::IsPlayer(*hit->object)) return std::nullopt;
  return hit->distance;
}
}  // namespace

void IsObstacleAheadNode::Update() {
  const double now = engine::Clock::Time();
  if (now <= nextCheckTime_) return Answer(false);
  nextCheckTime_ = now + checkInterval_;
  Answer(mob.navigator()->obstacleAhead());
}

void IsObstacleAhead::Update() {
  Answer(mob.navigator()->obstacleAhead() ||
         DistanceToObstacle(mob, mob.Owner().Forward(), range_));
}

void CanGoToPlayer::Update() {
  const Player* player = Player::get();
  if (!player) return Answer(true);
  const vec3 toPlayer = player->Owner().Position() - RayStart(mob);
  Answer(!DistanceToObstacle(mob, toPlayer, std::min(range_, glm::length(toPlayer))));
}

void ShouldAvoidObstacle::Update() {
  if (isAvoidanceOn_) {
    canGoToPlayerNode_.Update();
    isAvoidanceOn_ = canGoToPlayerNode_.status != Status::SUCCESS;
  } else {
    isObstacleAheadNode_.Update();
    isAvoidanceOn_ = isObstacleAheadNode_.status == Status::SUCCESS;
  }
  Answer(isAvoidanceOn_);
}

void AvoidObstacle::Update() {
  constexpr float Spread = 0.6f;  // how far the two rays that look for obstacles lean to the sides
  // The mob turns once an obstacle is nearer than range_ by this many units.
  constexpr float Margin = 2;
  // Right in front of an obstacle, the mob turns by this many degrees a second.
  constexpr float MaxTurn = 60;
  const vec3 forward = mob.Owner().Forward(), offset = Spread * mob.Owner().Right();
  const float left = DistanceToObstacle(mob, forward - offset, range_).value_or(range_);
  const float right = DistanceToObstacle(mob, forward + offset, range_).value_or(range_);
  const float urgency = 1 - engine::Clamp01(std::min(left, right) / (range_ - Margin));
  const float turn = (right < left ? -1 : 1) * urgency * MaxTurn * engine::Clock::PhysicsDelta();
  mob.navigator()->SetDestination(mob.groundPosition() +
                                  engine::FromEuler({0, turn, 0}) * forward * range_);
}

}  // namespace Common::BehaviourTrees
