/*
 * Moves shots through the world and settles what they do on impact. Launch sets the path, OnFrame
 * advances it by one ray per frame, and the first hit ends the flight and goes to OnHit. A Shell
 * reuses that flight but explodes instead of striking, and also bursts in water. A Tracer only
 * draws a streak between two points and harms nothing.
 */
#include "combat/projectile.h"

#include "common/scene/timed.h"
#include "engine/core/clock.h"
#include "engine/graphics/line.h"
#include "framework/audio/mixers_manager.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(Projectile)
REGISTER_COMPONENT(Shell)
REGISTER_COMPONENT(Tracer)

using engine::vec3;
namespace Physics = engine::Physics;

void Projectile::Launch(vec3 from, vec3 velocity, const engine::Object* shooter) {
  modelOffset_ = Owner().Position() - from;
  Owner().SetParent(nullptr);
  position_ = from;
  velocity_ = velocity;
  shooter_ = shooter;
  isFlying_ = true;
  flightTime_ = 0;
  if (auto* trail = Owner().Get<engine::TrailRenderer>()) trail->emitting = true;
}

void Projectile::OnFrame() {
  if (!isFlying_) return;
  const float seconds = engine::Clock::Delta();
  // A frame without time would give a step of zero length, which has no direction for the ray.
  if (seconds <= 0) return;
  flightTime_ += seconds;
  if (flightTime_ > lifetime) return engine::Destroy(&Owner());
  // Half of the frame's gravity goes into the step and all of it into the velocity, so the arc
  // doesn't depend on the frame rate. With gravity 10, two frames of 0.1 s drop 0.05 and 0.15, the
  // same 0.2 as one frame of 0.2 s.
  const vec3 step = velocity_ * seconds - engine::Up * (gravity * seconds * seconds / 2);
  velocity_.y -= gravity * seconds;
  const auto hit =
      Physics::Ray(position_, step, glm::length(step),
                   {engine::Layer::Everything, engine::Triggers::Ignored, shooter_.Get()});
  position_ = hit ? hit->point : position_ + step;
  constexpr float JoinTime = 0.2f;  // seconds until the model is on the projectile's real path
  // The model starts at its offset from the path and closes in: after 0.05 s, 75% of the offset is
  // left. A hit puts it exactly on the point of impact.
  Owner().SetPosition(hit ? position_
                          : position_ + modelOffset_ * std::max(1 - flightTime_ / JoinTime, 0.0f));
  Owner().SetRotation(engine::LookRotation(velocity_));
  if (!hit) return;
  isFlying_ = false;
  OnHit(*hit);
}

void Projectile::OnHit(const Physics::Hit& hit) {
  using namespace Gameplay::Audio;
  const bool hasHealth = hit.object->GetInParents<Health>();
  MixersManager::Play(hasHealth ? GameSound::HIT_ANIMAL : GameSound::HIT_DIRT);
  if (victims(*hit.object))
    Combat::Strike(*hit.object, damage, engine::Normalized(velocity_), knockback);
  // A projectile sticks only in things without Health, and only if sticksFor is positive.
  if (hasHealth || sticksFor <= 0) return engine::Destroy(&Owner());
  Owner().Add<Common::Behaviours::DestroyAfter>().delay = sticksFor;
}

void Shell::OnFrame() {
  using namespace Dunmarl;
  Projectile::OnFrame();
  const vec3 position = Owner().Position();
  // The base call may have just hit something and exploded. isFlying() is false then, which
  // prevents a second explosion here.
  if (!isFlying() || Standing::At(position) != Standing::Matter::Water) return;
  // A copy, so that the splash effect doesn't replace the one in the shell's own explosion.
  VoxelExplosion splash = explosion;
  splash.effect = engine::Load<engine::Template>("effects/splash");
  splash.ExplodeArea(position, victims);
  engine::Destroy(&Owner());
}

void Shell::OnHit(const Physics::Hit& hit) {
  // The middle of the explosion is this many units in front of the block that was hit. Inside the
  // block, the block would shield everything from it.
  constexpr float FromSurface = 0.2f;
  explosion.ExplodeArea(hit.point + hit.normal * FromSurface, victims,
                        {.down = digsDown, .allBlocks = digsAllBlocks});
  engine::Destroy(&Owner());
}

void Tracer::Show(const engine::Template& streak, vec3 from, vec3 to) {
  auto* tracer = Combat::Spawn(streak, from).Get<Tracer>();
  if (!tracer) return;
  tracer->from_ = from;
  tracer->to_ = to;
}

void Tracer::OnFrame() {
  const float distance = glm::distance(from_, to_);
  auto* line = Owner().Get<engine::LineRenderer>();
  // The streak's tail is at flown_ - length, so the object stays until the tail has passed the
  // end, too.
  if (!line || flown_ - length > distance) return engine::Destroy(&Owner());
  auto at = [&](float flown) {
    return glm::mix(from_, to_, engine::Clamp01(flown / std::max(distance, 1e-3f)));
  };
  flown_ += speed * engine::Clock::Delta();
  // Both ends are clamped to the path. With distance 10, length 3 and flown_ 11, the line runs
  // from 8 to 10 and shrinks into the target.
  line->points = {at(flown_ - length), at(flown_)};
}
