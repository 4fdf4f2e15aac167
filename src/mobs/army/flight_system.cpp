#include "mobs/army/flight_system.h"

#include "engine/core/clock.h"
#include "voxel/core/engine.h"

using engine::vec3;

REGISTER_COMPONENT(FlightSystem)

namespace {
/// Goes towards it, a part each second.
float Softly(float now, float wish, float part) {
  return now + (wish - now) * (1 - std::exp(-part * engine::Clock::PhysicsDelta()));
}
}  // namespace

void FlightSystem::OnCreated() { body_ = Owner().Get<engine::Body>(); }

/// Looks at the blocks alone: what the landscape itself made there would take too long to find out.
std::optional<float> FlightSystem::TopOfLand(vec3 place) {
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

/// So many degrees to the right of its way.
float FlightSystem::HighestOnTheWay(float aside) const {
  constexpr float Farthest = 28, Step = 4;
  const vec3 ahead = engine::FromEuler({0, Owner().Angles().y + aside, 0}) * engine::Forward;
  float highest = -INFINITY;
  for (float far = 0; far <= Farthest; far += Step)
    if (const auto top = TopOfLand(Owner().Position() + far * ahead))
      highest = std::max(highest, *top);
  return highest;
}

void FlightSystem::Look() {
  constexpr float Interval = 0.15f, Aside = 50, Room = 4;
  if (engine::Clock::Time() < looksAgain_) return;
  looksAgain_ = engine::Clock::Time() + Interval;
  const float highest = HighestOnTheWay(0);
  if (std::isfinite(highest)) floor_ = highest;
  // What can't be climbed on the way there
  const float reaches = std::min(Owner().Position().y + climbSpeed, ceiling);
  if (highest + Room < reaches)
    avoids_ = 0;
  else if (avoids_ == 0)
    avoids_ = HighestOnTheWay(-Aside) < HighestOnTheWay(Aside) ? -1.0f : 1.0f;
}

/// Who flies against something climbs along it, and turns.
void FlightSystem::FeelWalls() {
  constexpr float Slow = 0.4f;  // part of its way
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 here = Owner().Position();
  const vec3 made = here - std::exchange(lastPlace_, here);
  const bool held = std::hypot(made.x, made.z) < Slow * speed * seconds;
  heldFor_ = std::clamp(heldFor_ + (held ? seconds : -seconds), 0.0f, 1.0f);
}

void FlightSystem::OnPhysicsStep() {
  constexpr float Gravity = 12, FallsAt = 16, Spins = 240, Held = 0.1f;
  if (!body_) return;
  const float seconds = engine::Clock::PhysicsDelta();
  const vec3 here = Owner().Position();
  hurry_ = Softly(hurry_, hurries ? speedMax - speed : 0, 0.8f);
  float yaw = Owner().Angles().y, pace = speed + hurry_;
  if (falls_) {
    climb_ = std::max(climb_ - Gravity * seconds, -FallsAt);
    turn_ = Softly(turn_, Spins, 2);
    pace *= 0.5f;
  } else {
    Look();
    FeelWalls();
    const vec3 way = positionTarget - here;
    const float aside = std::remainder(glm::degrees(std::atan2(way.x, way.z)) - yaw, 360.0f);
    const float wished = avoids_ != 0 ? avoids_ * rotationSpeed
                                      : std::clamp(aside * 2.5f, -rotationSpeed, rotationSpeed);
    turn_ = Softly(turn_, wished, 7);
    const float height = std::min(std::max(floor_ + above, lowest), ceiling);
    const float missing = height - here.y;  // it goes up more quickly than down
    const float rise = heldFor_ > Held ? climbSpeed : missing * (missing > 0 ? 3.0f : 1.2f);
    climb_ = Softly(climb_, std::clamp(rise, -climbSpeed, climbSpeed), 4);
  }
  yaw += turn_ * seconds;
  const vec3 ahead = engine::FromEuler({0, yaw, 0}) * engine::Forward;
  const float level = std::sqrt(std::max(pace * pace - climb_ * climb_, 1.0f));
  Owner().SetAngles({0, yaw, 0});
  body_->SetVelocity(level * ahead + climb_ * engine::Up);
  constexpr float Leans = 0.45f;  // degrees for each that it turns in a second
  float pitch = glm::degrees(std::atan2(climb_, level));
  if (aimsAt && !falls_) {
    constexpr float Deepest = -42;
    const vec3 way = *aimsAt - here;
    pitch = std::clamp(glm::degrees(std::atan2(way.y, std::hypot(way.x, way.z))), Deepest, pitch);
  }
  pitch_ = Softly(pitch_, pitch, 7);
  model->SetLocalAngles({-pitch_, 0, -turn_ * Leans});
}

void FlightSystem::OnFrame() {
  constexpr float Turns = 1000;  // degrees a second
  if (!propeller || falls_) return;
  const float turned = std::fmod(float(engine::Clock::Time()) * Turns, 360.0f);
  propeller->SetLocalAngles({0, 0, turned});
}
