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
  aside_ = Owner().Position() - from;
  Owner().SetParent(nullptr);
  place_ = from;
  velocity_ = velocity;
  shooter_ = shooter;
  isFlying_ = true;
  passed_ = 0;
  if (auto* trail = Owner().Get<engine::TrailRenderer>()) trail->emitting = true;
}

void Projectile::OnFrame() {
  if (!isFlying_) return;
  const float seconds = engine::Clock::Delta();
  if (seconds <= 0) return;
  passed_ += seconds;
  if (passed_ > lifetime) return engine::Destroy(&Owner());
  const vec3 way = velocity_ * seconds - engine::Up * (gravity * seconds * seconds / 2);
  velocity_.y -= gravity * seconds;
  const auto hit =
      Physics::Ray(place_, way, glm::length(way),
                   {engine::Layer::Everything, engine::Triggers::Ignored, shooter_.Get()});
  place_ = hit ? hit->point : place_ + way;
  constexpr float JoinsWithin = 0.2f;  // seconds
  Owner().SetPosition(hit ? place_ : place_ + aside_ * std::max(1 - passed_ / JoinsWithin, 0.0f));
  Owner().SetRotation(engine::LookRotation(velocity_));
  if (!hit) return;
  isFlying_ = false;
  OnHit(*hit);
}

void Projectile::OnHit(const Physics::Hit& hit) {
  using namespace Gameplay::Audio;
  const bool lives = hit.object->GetInParents<Health>();
  MixersManager::Play(lives ? GameSound::HIT_ANIMAL : GameSound::HIT_DIRT);
  if (victims(*hit.object))
    Combat::Strike(*hit.object, damage, engine::Normalized(velocity_), knockback);
  if (lives || sticksFor <= 0) return engine::Destroy(&Owner());
  Owner().Add<Common::Behaviours::DestroyAfter>().delay = sticksFor;
}

void Shell::OnFrame() {
  using namespace Dunmarl;
  Projectile::OnFrame();
  const vec3 place = Owner().Position();
  if (!isFlying() || Standing::At(place) != Standing::Matter::Water) return;
  VoxelExplosion splash = explosion;
  splash.effect = engine::Load<engine::Template>("effects/splash");
  splash.ExplodeArea(place, victims);
  engine::Destroy(&Owner());
}

void Shell::OnHit(const Physics::Hit& hit) {
  constexpr float Before = 0.2f;  // units: there the walls around it count
  explosion.ExplodeArea(hit.point + hit.normal * Before, victims,
                        {.down = digsDown, .allBlocks = digsAllBlocks});
  engine::Destroy(&Owner());
}

void Tracer::Show(const engine::Template& streak, vec3 from, vec3 to) {
  auto* tracer = Combat::Appear(streak, from).Get<Tracer>();
  if (!tracer) return;
  tracer->from_ = from;
  tracer->to_ = to;
}

void Tracer::OnFrame() {
  const float distance = glm::distance(from_, to_);
  auto* line = Owner().Get<engine::LineRenderer>();
  if (!line || flown_ - length > distance) return engine::Destroy(&Owner());
  auto at = [&](float way) {
    return glm::mix(from_, to_, engine::Clamp01(way / std::max(distance, 1e-3f)));
  };
  flown_ += speed * engine::Clock::Delta();
  line->points = {at(flown_ - length), at(flown_)};
}
