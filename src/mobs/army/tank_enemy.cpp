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
  constexpr float Patience = 1, Lasts = 1.4f;  // seconds
  constexpr float Slow = 0.2f;                 // part of the way that it should have made
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 velocity = mob().Velocity(), here = mob().groundPosition();
  const float wanted = std::hypot(velocity.x, velocity.z) * seconds;
  const vec3 made = here - std::exchange(lastPlace_, here);
  if (wanted > 0 && glm::length(made) < Slow * wanted)
    blockedSeconds_ += seconds;
  else
    blockedSeconds_ = std::max(blockedSeconds_ - seconds, 0.0f);
  if (blockedSeconds_ > Patience) {
    blockedSeconds_ = 0;
    reverseSecondsLeft_ = Lasts;
    side_ = engine::Random::Value() < 0.5f ? 1.0f : -1.0f;
  }
  reverseSecondsLeft_ = std::max(reverseSecondsLeft_ - seconds, 0.0f);
  MonsterNavigator::OnPhysicsStep();
}

void TankNavigator::UpdateMovement() {
  constexpr float Backwards = 0.6f, Climbs = 2.4f;  // part of its speed; units a second
  const vec3 ahead = Owner().Forward();
  if (reverseSecondsLeft_ > 0) {
    TurnTowards(engine::Normalized(ahead + side_ * 0.5f * Owner().Right()));
    const vec3 back = -Backwards * speed * ahead;
    return mob().SetVelocity({back.x, mob().Velocity().y, back.z});
  }
  MonsterNavigator::UpdateMovement();
  vec3 velocity = mob().Velocity();
  const vec3 wished = Horizontal(velocity);
  const float faces = glm::dot(engine::Normalized(wished), ahead);
  const float pace = glm::length(wished) * engine::Clamp01((faces - 0.6f) / 0.3f);
  const Standing::Body body{.width = mob().Width(), .height = mob().Height()};
  const vec3 feet = mob().groundPosition();
  if (pace > 0)
    if (const auto floor = Standing::FloorAhead(feet + 0.3f * ahead, body);
        floor && *floor > feet.y + 0.1f)
      velocity.y = Climbs;
  mob().SetVelocity({ahead.x * pace, velocity.y, ahead.z * pace});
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

/// Without a target it shoots ahead, at whatever is between it and the player.
bool TankEnemy::Aim() {
  constexpr float Near = 5;
  if (TurretEnemy::Aim()) return true;
  const Player* prey = FindPrey();
  if (!prey || !turret()) return false;
  const auto* tracks = dynamic_cast<const TankNavigator*>(navigator());
  const bool isStuck = tracks && tracks->IsStuck();
  const vec3 at = isStuck ? Middle() + Near * Owner().Forward() : prey->Owner().Position();
  turret()->AimAt(at, engine::Clock::PhysicsDelta());
  if (turret()->IsAimedAt(at, 8)) turret()->Shoot(Victims(), &Owner());
  return false;
}

// How it is seen

void TankEnemy::OnFrame() {
  TurretEnemy::OnFrame();
  const vec3 here = Owner().Position();
  rolled_ += glm::dot(here - std::exchange(lastPosition_, here), Owner().Forward());
  rolled_ = std::fmod(rolled_, 2 * 3.14159265f * wheelRadius);
  for (const auto& wheel : wheels)
    if (wheel) wheel->SetLocalAngles({glm::degrees(rolled_ / wheelRadius), 0, 0});
  Lean();
}

/// Of the ground below it, seen from its feet.
float TankEnemy::GroundAt(float ahead) const {
  const vec3 feet = groundPosition();
  const auto floor =
      Standing::FloorAhead(feet + ahead * Owner().Forward(), {.width = 0.4f, .height = 0.5f});
  return floor ? *floor - feet.y : 0;
}

void TankEnemy::Lean() {
  constexpr float Softness = 7;  // parts a second
  const float front = GroundAt(length / 2), back = GroundAt(-length / 2);
  const float part = 1 - std::exp(-Softness * engine::Clock::Delta());
  slope_ += (glm::degrees(std::atan2(front - back, length)) - slope_) * part;
  height_ += ((front + back) / 2 - height_) * part;
  model->SetLocalAngles({-slope_, 0, 0});
  model->SetLocalPosition(engine::Up * height_);
}
