#include "mobs/army/tank_enemy.h"

#include "engine/core/clock.h"
#include "mobs/army/run_to_player.h"
#include "mobs/horizontal.h"
#include "voxel/core/standing.h"

using namespace Common::BehaviourTrees;
using engine::vec3;
namespace Standing = Dunmarl::Standing;

REGISTER_COMPONENT(TankNavigator)
REGISTER_COMPONENT(TankEnemy)

// Driving

void TankNavigator::OnPhysicsStep() {
  // A tank that has been blocked for BlockedTime seconds drives backwards for ReverseTime seconds.
  constexpr float BlockedTime = 1, ReverseTime = 1.4f;
  // A tank that is slower than this fraction of its speed counts as blocked.
  constexpr float MinProgress = 0.2f;
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 velocity = mob().Velocity(), here = mob().groundPosition();
  const float expected = std::hypot(velocity.x, velocity.z) * seconds;
  const vec3 moved = here - std::exchange(lastPosition_, here);
  if (expected > 0 && glm::length(moved) < MinProgress * expected)
    blockedSeconds_ += seconds;
  else
    blockedSeconds_ = std::max(blockedSeconds_ - seconds, 0.0f);
  if (blockedSeconds_ > BlockedTime) {
    blockedSeconds_ = 0;
    reverseSecondsLeft_ = ReverseTime;
    side_ = engine::Random::Value() < 0.5f ? 1.0f : -1.0f;
  }
  reverseSecondsLeft_ = std::max(reverseSecondsLeft_ - seconds, 0.0f);
  MonsterNavigator::OnPhysicsStep();
}

void TankNavigator::UpdateMovement() {
  constexpr float ReverseFactor = 0.6f;  // the reverse speed, as a fraction of the forward speed
  // The tank rises at this many units a second where the ground in front of it is higher.
  constexpr float ClimbSpeed = 2.4f;
  const vec3 forward = Owner().Forward();
  if (reverseSecondsLeft_ > 0) {
    TurnTowards(engine::Normalized(forward + side_ * 0.5f * Owner().Right()));
    const vec3 back = -ReverseFactor * speed * forward;
    return mob().SetVelocity({back.x, mob().Velocity().y, back.z});
  }
  MonsterNavigator::UpdateMovement();
  vec3 velocity = mob().Velocity();
  const vec3 target = Horizontal(velocity);
  const float alignment = glm::dot(engine::Normalized(target), forward);
  const float pace = glm::length(target) * engine::Clamp01((alignment - 0.6f) / 0.3f);
  const Standing::Body body{.width = mob().Width(), .height = mob().Height()};
  const vec3 feet = mob().groundPosition();
  if (pace > 0)
    if (const auto floor = Standing::FloorAhead(feet + 0.3f * forward, body);
        floor && *floor > feet.y + 0.1f)
      velocity.y = ClimbSpeed;
  mob().SetVelocity({forward.x * pace, velocity.y, forward.z * pace});
}

// Fighting

NodePtr TankEnemy::ConstructRunToEnemy() {
  return Make<SequenceNode>(Make<RunToPlayerNode>(*this),
                            Make<GoToDestinationNode>(*this, runSpeed, false));
}

float TankEnemy::GetDistanceMultiplier(const engine::Object& target) const {
  if (Combat::IsPlayer(target)) return 3;
  return IsVehicle(target) ? 2.7f : IsEnemySoldier(target) ? 2.0f : 1.0f;
}

/// Without a target in reach, the tank shoots at the obstacles between it and the player.
bool TankEnemy::Aim() {
  constexpr float ObstacleDistance = 5;  // units to the point ahead that a stuck tank shoots at
  if (TurretEnemy::Aim()) return true;
  const Player* prey = FindPrey();
  if (!prey || !turret()) return false;
  const auto* tracks = dynamic_cast<const TankNavigator*>(navigator());
  const bool isStuck = tracks && tracks->IsStuck();
  const vec3 at =
      isStuck ? Middle() + ObstacleDistance * Owner().Forward() : prey->Owner().Position();
  turret()->AimAt(at, engine::Clock::PhysicsDelta());
  if (turret()->IsAimedAt(at, 8)) turret()->Shoot(Victims(), &Owner());
  return false;
}

// Wheels and tilt

void TankEnemy::OnFrame() {
  TurretEnemy::OnFrame();
  const vec3 here = Owner().Position();
  rolled_ += glm::dot(here - std::exchange(lastPosition_, here), Owner().Forward());
  rolled_ = std::fmod(rolled_, 2 * 3.14159265f * wheelRadius);
  for (const auto& wheel : wheels)
    if (wheel) wheel->SetLocalAngles({glm::degrees(rolled_ / wheelRadius), 0, 0});
  Lean();
}

/// Returns the height of the ground at `distance` in front of the tank, relative to the tank's
/// position.
float TankEnemy::GroundAt(float distance) const {
  const vec3 feet = groundPosition();
  const auto floor =
      Standing::FloorAhead(feet + distance * Owner().Forward(), {.width = 0.4f, .height = 0.5f});
  return floor ? *floor - feet.y : 0;
}

void TankEnemy::Lean() {
  constexpr float Rate = 7;  // per second; a higher rate tilts the tank faster
  const float front = GroundAt(length / 2), back = GroundAt(-length / 2);
  const float fraction = 1 - std::exp(-Rate * engine::Clock::Delta());
  slope_ += (glm::degrees(std::atan2(front - back, length)) - slope_) * fraction;
  height_ += ((front + back) / 2 - height_) * fraction;
  model->SetLocalAngles({-slope_, 0, 0});
  model->SetLocalPosition(engine::Up * height_);
}
