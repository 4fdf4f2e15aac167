#include "combat/turret.h"

#include "combat/projectile.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/particles.h"
#include "framework/audio/sound.h"

REGISTER_COMPONENT(Turret)

using engine::vec3;

namespace {
void PlayAt(engine::Object& source, const std::shared_ptr<engine::Sound>& clip) {
  using Common::Managers::Audio::Sound;
  if (!clip || !CameraHandle::Main()) return;
  Sound sound = Sound::InTheWorld(clip, 60);
  sound.randomizePitch = 0.1f;
  sound.Play(&source);
}

/// Returns a random direction that just misses the target in `direction`.
vec3 MissingDirection(vec3 direction) {
  constexpr float Offset = 0.18f;  // sideways, as a fraction of the distance; wider than any mob
  const vec3 side = glm::cross(direction, engine::Random::InsideUnitSphere());
  return engine::Normalized(direction + Offset * engine::Normalized(side));
}
}  // namespace

void Gun::Shoot(engine::Object& muzzle, vec3 direction, const Combat::Victims& victims,
                const engine::Object* shooter) const {
  const float spread = std::tan(glm::radians(shootMaxOffDegrees));
  direction = engine::Normalized(engine::Normalized(direction) +
                                 spread * engine::Random::InsideUnitSphere());
  if (engine::Random::Value() > chanceToHit) direction = MissingDirection(direction);
  // A barrel that sticks into a wall doesn't shoot through it: the shot starts at the gun's body.
  const vec3 body = muzzle.Parent() ? muzzle.Parent()->Position() : muzzle.Position();
  const vec3 from = Combat::IsLandBetween(body, muzzle.Position()) ? body : muzzle.Position();
  PlayAt(muzzle, shootSound);
  if (auto* flash = muzzle.Get<engine::ParticleSystem>()) flash->Emit(6);
  if (shellTemplate) {
    auto* shell =
        Combat::Spawn(*shellTemplate, from, engine::LookRotation(direction)).Get<Projectile>();
    if (!shell) return;
    shell->victims = victims;
    return shell->Launch(from, shellSpeed * direction, shooter);
  }
  const auto hit = engine::Physics::Ray(
      from, direction, shootRange, {engine::Layer::Everything, engine::Triggers::Ignored, shooter});
  if (shootTrailTemplate)
    Tracer::Show(*shootTrailTemplate, from, hit ? hit->point : from + shootRange * direction);
  constexpr float Knockback = 0.1f;
  if (hit && victims(*hit->object)) Combat::Strike(*hit->object, damage, direction, Knockback);
}

void Turret::OnCreated() {
  base_ = Owner().Find("base");
  barrel_ = Owner().Find("barrel");
  muzzle_ = Owner().Find("Muzzle");
  tube_ = Owner().Find("tube");
  if (base_) base_->SetLocalAngles({0, faces, 0});
}

engine::Object& Turret::muzzle() const { return muzzle_ ? *muzzle_ : barrel_ ? *barrel_ : Owner(); }

/// Returns the vector from the barrel to `point`, relative to the object that carries the turret.
/// That object may stand on a slope.
vec3 Turret::LocalDirectionTo(vec3 point) const {
  const engine::Object* carrier = base_->Parent();
  return carrier->ToLocal(point) - carrier->ToLocal(barrel_->Position());
}
float Turret::YawOf(vec3 direction) const {
  return std::remainder(glm::degrees(std::atan2(direction.x, direction.z)) - faces, 360.0f);
}

void Turret::AimAt(vec3 point, float seconds) {
  if (!base_ || !barrel_) return;
  const vec3 direction = LocalDirectionTo(point);
  const float horizontal = std::hypot(direction.x, direction.z), maxTurn = turnsBy * seconds;
  // A turret that can't turn all the way round must not take a shorter way through the angles that
  // it can't reach.
  const float turn = aside < 180 ? std::clamp(YawOf(direction), -aside, aside) - yaw_
                                 : std::remainder(YawOf(direction) - yaw_, 360.0f);
  if (horizontal > 0.1f) yaw_ = std::remainder(yaw_ + std::clamp(turn, -maxTurn, maxTurn), 360.0f);
  const float target =
      std::clamp(glm::degrees(std::atan2(direction.y, horizontal)), lowest, highest);
  elevation_ += std::clamp(target - elevation_, -maxTurn, maxTurn);
  base_->SetLocalAngles({0, faces + yaw_, 0});
  barrel_->SetLocalAngles({-elevation_, 0, 0});
  if (!tube_ || turnBarrel == 0) return;
  spin_ = std::fmod(spin_ + turnBarrel * seconds, 360.0f);
  tube_->SetLocalAngles({0, 0, spin_});
}

bool Turret::Covers(vec3 point) const {
  return !base_ || !barrel_ || std::abs(YawOf(LocalDirectionTo(point))) <= aside;
}

bool Turret::IsAimedAt(vec3 point, float withinDegrees) const {
  const vec3 direction = engine::Normalized(point - muzzle().Position());
  return glm::dot(direction, muzzle().Forward()) > std::cos(glm::radians(withinDegrees));
}

float Turret::ReloadProgress() const {
  return engine::Clamp01(1 - float(readyTime_ - engine::Clock::Time()) / std::max(cooldown, 0.01f));
}

void Turret::OnFrame() {
  // A barrel that is pushed back by fewer units than this isn't moved.
  constexpr float MinVisible = 1e-3f;
  if (!tube_ || recoil_ < MinVisible) return;
  recoil_ *= std::exp(-14 * engine::Clock::Delta());
  tube_->SetLocalPosition(-engine::Forward * recoil_);
}

bool Turret::Shoot(const Combat::Victims& victims, const engine::Object* shooter) {
  if (engine::Clock::Time() < readyTime_) return false;
  readyTime_ = engine::Clock::Time() + cooldown;
  constexpr float Recoil = 0.45f;  // units by which a shot pushes the barrel back
  recoil_ = Recoil;
  gun.Shoot(muzzle(), muzzle().Forward(), victims, shooter);
  return true;
}
