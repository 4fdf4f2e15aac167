#include "mobs/army/autopilot.h"

#include "engine/core/clock.h"
#include "voxel/core/engine.h"

using engine::vec3;

namespace {
/// Eases `now` towards `wish` by one physics step; `part` is the rate per second.
float Softly(float now, float wish, float part) {
  return now + (wish - now) * (1 - std::exp(-part * engine::Clock::PhysicsDelta()));
}
}  // namespace

/// Looks at the blocks alone: what the landscape itself made there would take too long to find out.
std::optional<float> Autopilot::TopOfLand(vec3 place) {
  using Dunmarl::Engine;
  constexpr int Above = 24, Below = 60;
  bool known = false;
  for (int step = -Above; step < Below; ++step) {
    const vec3 at = place - engine::Up * float(step);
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
  return known ? std::optional(place.y - float(Below)) : std::nullopt;
}

float Autopilot::HighestOnTheWay(const engine::Object& plane, float degreesRight) {
  constexpr float Farthest = 28, Step = 4;
  const vec3 ahead = engine::FromEuler({0, plane.Angles().y + degreesRight, 0}) * engine::Forward;
  float highest = -INFINITY;
  for (float far = 0; far <= Farthest; far += Step)
    if (const auto top = TopOfLand(plane.Position() + far * ahead))
      highest = std::max(highest, *top);
  return highest;
}

void Autopilot::ScanTerrain(const engine::Object& plane) {
  constexpr float Interval = 0.15f, Aside = 50, Room = 4;
  if (engine::Clock::Time() < nextScanTime_) return;
  nextScanTime_ = engine::Clock::Time() + Interval;
  const float highest = HighestOnTheWay(plane, 0);
  if (std::isfinite(highest)) floor_ = highest;
  // What the plane can't climb over in time is evaded.
  const float reaches = std::min(plane.Position().y + climbSpeed, ceiling);
  if (highest + Room < reaches)
    avoidSide_ = 0;
  else if (avoidSide_ == 0)
    avoidSide_ = HighestOnTheWay(plane, -Aside) < HighestOnTheWay(plane, Aside) ? -1.0f : 1.0f;
}

void Autopilot::DetectCollision(vec3 position) {
  constexpr float Slow = 0.4f;  // part of its way
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 made = position - std::exchange(lastPosition_, position);
  const bool held = std::hypot(made.x, made.z) < Slow * cruiseSpeed * seconds;
  blockedSeconds_ = std::clamp(blockedSeconds_ + (held ? seconds : -seconds), 0.0f, 1.0f);
}

void Autopilot::Fly(engine::Body& body, engine::Object& model) {
  constexpr float Gravity = 12, FallsAt = 16, Spins = 240, Held = 0.1f;
  engine::Object& plane = body.Owner();
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 here = plane.Position();
  extraSpeed_ = Softly(extraSpeed_, usesAttackSpeed ? attackSpeed - cruiseSpeed : 0, 0.8f);
  float yaw = plane.Angles().y, pace = cruiseSpeed + extraSpeed_;
  if (isFalling_) {
    climb_ = std::max(climb_ - Gravity * seconds, -FallsAt);
    turn_ = Softly(turn_, Spins, 2);
    pace *= 0.5f;
  } else {
    ScanTerrain(plane);
    DetectCollision(here);
    const vec3 way = FollowTarget ? PositionTarget - here : plane.Forward();
    const float aside = std::remainder(glm::degrees(std::atan2(way.x, way.z)) - yaw, 360.0f);
    const float wished =
        avoidSide_ != 0 ? avoidSide_ * turnRate : std::clamp(aside * 2.5f, -turnRate, turnRate);
    turn_ = Softly(turn_, wished, 7);
    const float height = std::min(std::max(floor_ + heightAboveLand, lowest), ceiling);
    const float missing = height - here.y;  // it goes up more quickly than down
    const float rise = blockedSeconds_ > Held ? climbSpeed : missing * (missing > 0 ? 3.0f : 1.2f);
    climb_ = Softly(climb_, std::clamp(rise, -climbSpeed, climbSpeed), 4);
  }
  yaw += turn_ * seconds;
  const vec3 ahead = engine::FromEuler({0, yaw, 0}) * engine::Forward;
  const float level = std::sqrt(std::max(pace * pace - climb_ * climb_, 1.0f));
  plane.SetAngles({0, yaw, 0});
  body.SetVelocity(level * ahead + climb_ * engine::Up);
  constexpr float Leans = 0.45f;  // degrees for each that it turns in a second
  float pitch = glm::degrees(std::atan2(climb_, level));
  if (aimsAt && !isFalling_) {
    constexpr float Deepest = -42;
    const vec3 way = *aimsAt - here;
    pitch = std::clamp(glm::degrees(std::atan2(way.y, std::hypot(way.x, way.z))), Deepest, pitch);
  }
  pitch_ = Softly(pitch_, pitch, 7);
  model.SetLocalAngles({-pitch_, 0, -turn_ * Leans});
}
