#include "mobs/army/autopilot.h"

#include "engine/core/clock.h"
#include "voxel/core/engine.h"

using engine::vec3;

namespace {
/// Eases `value` towards `target` for one physics step. `rate` is per second.
float Ease(float value, float target, float rate) {
  return value + (target - value) * (1 - std::exp(-rate * engine::Clock::PhysicsDelta()));
}
}  // namespace

/// Finds the topmost block, whether it is natural or built. Standing::GroundBelow tells these
/// apart, which would take too long here.
std::optional<float> Autopilot::TopOfLand(vec3 position) {
  using Dunmarl::Engine;
  // The search begins Above cells above `position`, and ends Below cells below it.
  constexpr int Above = 24, Below = 60;
  bool known = false;
  for (int step = -Above; step < Below; ++step) {
    const vec3 at = position - engine::Up * float(step);
    const Dunmarl::VoxelInfo cell = Engine::PositionToVoxelInfo(at);
    if (!cell) continue;
    known = true;
    const std::uint16_t block = cell.GetVoxel();
    if (block == 0) continue;
    const Dunmarl::Voxel& type = Engine::GetVoxelType(block);
    const bool isTree = type.blockCategory == Dunmarl::Category::organic;
    if (block == Engine::usefulIDs.waterBlockID || (!type.GivesWay() && !isTree))
      return std::round(at.y) + 0.5f;
  }
  return known ? std::optional(position.y - float(Below)) : std::nullopt;
}

float Autopilot::HighestTerrainAhead(const engine::Object& plane, float degreesRight) {
  // The height of the terrain is read every Step units, up to MaxDistance units ahead.
  constexpr float MaxDistance = 28, Step = 4;
  const vec3 direction =
      engine::FromEuler({0, plane.Angles().y + degreesRight, 0}) * engine::Forward;
  float highest = -INFINITY;
  for (float distance = 0; distance <= MaxDistance; distance += Step)
    if (const auto top = TopOfLand(plane.Position() + distance * direction))
      highest = std::max(highest, *top);
  return highest;
}

void Autopilot::ScanTerrain(const engine::Object& plane) {
  // Every Interval seconds, the plane checks whether it can pass Clearance units above the terrain
  // ahead. If not, it compares the terrain SideAngle degrees to its left and right.
  constexpr float Interval = 0.15f, SideAngle = 50, Clearance = 4;
  if (engine::Clock::Time() < nextScanTime_) return;
  nextScanTime_ = engine::Clock::Time() + Interval;
  const float highest = HighestTerrainAhead(plane, 0);
  if (std::isfinite(highest)) floor_ = highest;
  // The plane flies around terrain that it can't climb over within a second.
  const float reachable = std::min(plane.Position().y + climbSpeed, ceiling);
  if (highest + Clearance < reachable)
    avoidSide_ = 0;
  else if (avoidSide_ == 0)
    avoidSide_ = HighestTerrainAhead(plane, -SideAngle) < HighestTerrainAhead(plane, SideAngle)
                     ? -1.0f
                     : 1.0f;
}

void Autopilot::DetectCollision(vec3 position) {
  // A plane that is slower than this fraction of its speed counts as blocked.
  constexpr float MinProgress = 0.4f;
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 moved = position - std::exchange(lastPosition_, position);
  const bool isBlocked = std::hypot(moved.x, moved.z) < MinProgress * cruiseSpeed * seconds;
  blockedSeconds_ = std::clamp(blockedSeconds_ + (isBlocked ? seconds : -seconds), 0.0f, 1.0f);
}

void Autopilot::Fly(engine::Body& body, engine::Object& model) {
  // A plane that was shot down falls faster by Gravity units a second each second, until it falls
  // at MaxFallSpeed units a second.
  constexpr float Gravity = 12, MaxFallSpeed = 16;
  constexpr float SpinSpeed = 240;     // degrees a second, while the plane falls
  constexpr float BlockedTime = 0.1f;  // seconds after which a blocked plane climbs
  engine::Object& plane = body.Owner();
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 here = plane.Position();
  extraSpeed_ = Ease(extraSpeed_, usesAttackSpeed ? attackSpeed - cruiseSpeed : 0, 0.8f);
  float yaw = plane.Angles().y, pace = cruiseSpeed + extraSpeed_;
  if (isFalling_) {
    climb_ = std::max(climb_ - Gravity * seconds, -MaxFallSpeed);
    turn_ = Ease(turn_, SpinSpeed, 2);
    pace *= 0.5f;
  } else {
    ScanTerrain(plane);
    DetectCollision(here);
    const vec3 direction = FollowTarget ? PositionTarget - here : plane.Forward();
    const float offset =
        std::remainder(glm::degrees(std::atan2(direction.x, direction.z)) - yaw, 360.0f);
    const float targetTurn =
        avoidSide_ != 0 ? avoidSide_ * turnRate : std::clamp(offset * 2.5f, -turnRate, turnRate);
    turn_ = Ease(turn_, targetTurn, 7);
    const float height = std::min(std::max(floor_ + heightAboveLand, lowest), ceiling);
    const float missing = height - here.y;
    // The plane corrects its height more quickly upwards than downwards.
    const float rise =
        blockedSeconds_ > BlockedTime ? climbSpeed : missing * (missing > 0 ? 3.0f : 1.2f);
    climb_ = Ease(climb_, std::clamp(rise, -climbSpeed, climbSpeed), 4);
  }
  yaw += turn_ * seconds;
  const vec3 forward = engine::FromEuler({0, yaw, 0}) * engine::Forward;
  const float level = std::sqrt(std::max(pace * pace - climb_ * climb_, 1.0f));
  plane.SetAngles({0, yaw, 0});
  body.SetVelocity(level * forward + climb_ * engine::Up);
  constexpr float BankFactor = 0.45f;  // degrees of roll per degree/s of turning
  float pitch = glm::degrees(std::atan2(climb_, level));
  if (aimsAt && !isFalling_) {
    // The plane's nose points at its target, but never farther down than this angle in degrees.
    constexpr float MinPitch = -42;
    const vec3 target = *aimsAt - here;
    pitch = std::clamp(glm::degrees(std::atan2(target.y, std::hypot(target.x, target.z))), MinPitch,
                       pitch);
  }
  pitch_ = Ease(pitch_, pitch, 7);
  model.SetLocalAngles({-pitch_, 0, -turn_ * BankFactor});
}
