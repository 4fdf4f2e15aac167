#include "combat/turret.h"

#include "combat/projectile.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "engine/graphics/particles.h"
#include "framework/audio/sound.h"

REGISTER_COMPONENT(Turret)

using engine::vec3;

namespace {
void PlayAt(engine::Object& place, const std::shared_ptr<engine::Sound>& clip) {
  using Common::Managers::Audio::Sound;
  if (!clip || !CameraHandle::Main()) return;
  Sound sound = Sound::InTheWorld(clip, 60);
  sound.randomizePitch = 0.1f;
  sound.Play(&place);
}

/// Past whoever is there, to any side.
vec3 Beside(vec3 ahead) {
  constexpr float Aside = 0.18f;  // of its way: more than anybody's width
  const vec3 side = glm::cross(ahead, engine::Random::InsideUnitSphere());
  return engine::Normalized(ahead + Aside * engine::Normalized(side));
}
}  // namespace

void Gun::Shoot(engine::Object& muzzle, vec3 ahead, const Combat::Victims& victims,
                const engine::Object* shooter) const {
  const float off = std::tan(glm::radians(shootMaxOffDegrees));
  ahead = engine::Normalized(engine::Normalized(ahead) + off * engine::Random::InsideUnitSphere());
  if (engine::Random::Value() > chanceToHit) ahead = Beside(ahead);
  // No barrel shoots through the wall that it sticks in.
  const vec3 hand = muzzle.Parent() ? muzzle.Parent()->Position() : muzzle.Position();
  const vec3 from = Combat::IsLandBetween(hand, muzzle.Position()) ? hand : muzzle.Position();
  PlayAt(muzzle, shootSound);
  if (auto* flash = muzzle.Get<engine::ParticleSystem>()) flash->Emit(6);
  if (shellTemplate) {
    auto* shell =
        Combat::Appear(*shellTemplate, from, engine::LookRotation(ahead)).Get<Projectile>();
    if (!shell) return;
    shell->victims = victims;
    return shell->Launch(from, shellSpeed * ahead, shooter);
  }
  const auto hit = engine::Physics::Ray(
      from, ahead, shootRange, {engine::Layer::Everything, engine::Triggers::Ignored, shooter});
  if (shootTrailTemplate)
    Tracer::Show(*shootTrailTemplate, from, hit ? hit->point : from + shootRange * ahead);
  constexpr float Knockback = 0.1f;
  if (hit && victims(*hit->object)) Combat::Strike(*hit->object, damage, ahead, Knockback);
}

void Turret::OnCreated() {
  base_ = Owner().Find("base");
  barrel_ = Owner().Find("barrel");
  muzzle_ = Owner().Find("Muzzle");
  tube_ = Owner().Find("tube");
  if (base_) base_->SetLocalAngles({0, faces, 0});
}

engine::Object& Turret::muzzle() const { return muzzle_ ? *muzzle_ : barrel_ ? *barrel_ : Owner(); }

/// Seen from its carrier, which may stand on a slope.
vec3 Turret::WayTo(vec3 point) const {
  const engine::Object* carrier = base_->Parent();
  return carrier->ToLocal(point) - carrier->ToLocal(barrel_->Position());
}
float Turret::YawOf(vec3 way) const {
  return std::remainder(glm::degrees(std::atan2(way.x, way.z)) - faces, 360.0f);
}

void Turret::AimAt(vec3 point, float seconds) {
  if (!base_ || !barrel_) return;
  const vec3 way = WayTo(point);
  const float across = std::hypot(way.x, way.z), most = turnsBy * seconds;
  // One that can't turn all the way round goes back the way it came.
  const float turn = aside < 180 ? std::clamp(YawOf(way), -aside, aside) - yaw_
                                 : std::remainder(YawOf(way) - yaw_, 360.0f);
  if (across > 0.1f) yaw_ = std::remainder(yaw_ + std::clamp(turn, -most, most), 360.0f);
  const float wanted = std::clamp(glm::degrees(std::atan2(way.y, across)), lowest, highest);
  rise_ += std::clamp(wanted - rise_, -most, most);
  base_->SetLocalAngles({0, faces + yaw_, 0});
  barrel_->SetLocalAngles({-rise_, 0, 0});
  if (!tube_ || turnBarrel == 0) return;
  turned_ = std::fmod(turned_ + turnBarrel * seconds, 360.0f);
  tube_->SetLocalAngles({0, 0, turned_});
}

bool Turret::Covers(vec3 point) const {
  return !base_ || !barrel_ || std::abs(YawOf(WayTo(point))) <= aside;
}

bool Turret::IsAimedAt(vec3 point, float withinDegrees) const {
  const vec3 way = engine::Normalized(point - muzzle().Position());
  return glm::dot(way, muzzle().Forward()) > std::cos(glm::radians(withinDegrees));
}

float Turret::loaded() const {
  return engine::Clamp01(1 - float(loadedAt_ - engine::Clock::Time()) / std::max(cooldown, 0.01f));
}

void Turret::OnFrame() {
  constexpr float Unseen = 1e-3f;
  if (!tube_ || kick_ < Unseen) return;
  kick_ *= std::exp(-14 * engine::Clock::Delta());
  tube_->SetLocalPosition(-engine::Forward * kick_);
}

bool Turret::Shoot(const Combat::Victims& victims, const engine::Object* shooter) {
  if (engine::Clock::Time() < loadedAt_) return false;
  loadedAt_ = engine::Clock::Time() + cooldown;
  constexpr float Back = 0.45f;
  kick_ = Back;
  gun.Shoot(muzzle(), muzzle().Forward(), victims, shooter);
  return true;
}
