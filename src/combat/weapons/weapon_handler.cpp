/*
 * Fires the gun and runs its magazine. A press that gets past the cool-down, the reload and an
 * empty magazine uses one bullet, starts the sound, animation and recoil, and calls Shoot, which
 * strikes what FindTargets returns and gives back the points where the tracers end. OnFrame counts
 * the timers down and starts a reload by itself once the magazine is empty. FindTargets strikes
 * nobody, so it can also be called without firing.
 */
#include "combat/weapons/weapon_handler.h"

#include "combat/projectile.h"
#include "common/scene/camera_handle.h"
#include "engine/animation/animator.h"
#include "engine/core/clock.h"
#include "engine/graphics/particles.h"
#include "framework/audio/mixers_manager.h"
#include "player/cameras/camera_fov_animation.h"

REGISTER_COMPONENT(WeaponHandler)

using engine::vec3;
using Gameplay::Audio::MixersManager;

void WeaponHandler::OnCreated() {
  magazineBulletsLeft_ = magazineBulletsSize;
  muzzle_ = Owner().Find("Muzzle");
  ejectShell_ = Owner().Find("EjectShell");
  // A clip of 0.5 seconds at 4 shots a second gets the speed 2 and so ends after 0.25 seconds,
  // when the next shot is due.
  if (auto* animator = Owner().GetInChildren<engine::Animator>())
    animator->SetFloat("VariableAnimSpeed", animator->ClipLength(shootStateName) * shootingRateHz);
}

Weapon::Ammo WeaponHandler::ammo() const {
  return {magazineBulletsLeft_, magazineBulletsSize,
          reloadTimer_ > 0 ? 1 - reloadTimer_ / reloadTime : 1};
}

void WeaponHandler::OnFrame() {
  Weapon::OnFrame();
  const float seconds = engine::Clock::Delta();
  // The clamp ends at exactly 0, which the test below needs: a reload waits until the last shot's
  // interval is over.
  coolDown_ = std::max(coolDown_ - seconds, 0.0f);
  sinceOutOfRange_ += seconds;
  if (reloadTimer_ > 0) {
    reloadTimer_ -= seconds;
    if (reloadTimer_ <= 0) magazineBulletsLeft_ = magazineBulletsSize;
  } else if (magazineBulletsLeft_ == 0 && coolDown_ == 0) {
    reloadTimer_ = reloadTime;
    SetAnimationTrigger("reload");
    MixersManager::Play(reloadClip);
  }
}

void WeaponHandler::OnPress() {
  if (coolDown_ > 0 || reloadTimer_ > 0 || magazineBulletsLeft_ == 0) return;
  --magazineBulletsLeft_;
  coolDown_ = 1 / shootingRateHz;
  // Fast guns skip some sounds: with shots every 0.1 seconds and a least gap of 0.25, about every
  // third shot is heard.
  if (engine::Clock::Time() - lastSoundTime_ >= timeBetweenShootSound) {
    lastSoundTime_ = engine::Clock::Time();
    MixersManager::Play(shootClip);
  }
  SetAnimationTrigger("shot");
  Kick(0.06f * recoilStrength);
  if (engine::Camera* camera = CameraHandle::Main())
    camera->Owner().GetOrAdd<CameraFovAnimation>().StartAnimation(recoilStrength,
                                                                  std::min(coolDown_, 0.25f));
  if (auto* flash = muzzle().Get<engine::ParticleSystem>()) flash->Emit(6);
  if (auto* shells = ejectShell_ ? ejectShell_->Get<engine::ParticleSystem>() : nullptr)
    shells->Emit(1);
  for (vec3 end : Shoot(Aim::OfPlayer()))
    if (shootTrailTemplate) Tracer::Show(*shootTrailTemplate, muzzle().Position(), end);
}

Crosshair::Found WeaponHandler::FindTargets(const Aim& aim) const {
  Crosshair::Found found = Crosshair::FindTargets(aim, distance, AimRange());
  auto& targets = found.hit;
  // A shot also hits an enemy without a CrosshairTarget component, if he is exactly in the
  // crosshair.
  const auto straight = aim.Ray(distance);
  // The enemy straight ahead goes to the front, so he is the one kept when the list is cut to one
  // target. Entries for him, his parts or an object around him are removed first, or area damage
  // could strike him twice.
  if (auto* health = straight ? straight->object->GetInParents<Health>() : nullptr;
      health && Combat::IsNotFriendly(health->Owner())) {
    engine::Object* aimed = &health->Owner();
    std::erase_if(targets, [&](const auto& target) {
      return target.enemy == aimed || target.enemy->IsInside(*aimed) ||
             aimed->IsInside(*target.enemy);
    });
    targets.insert(targets.begin(), {aimed, straight->point, straight->distance});
  }
  if (!areaDamage && targets.size() > 1) targets.resize(1);
  return found;
}

std::vector<vec3> WeaponHandler::Shoot(const Aim& aim) {
  const auto [targets, outOfRange] = FindTargets(aim);
  const auto straight = aim.Ray(distance);
  if (targets.empty() && outOfRange) sinceOutOfRange_ = 0;

  std::vector<vec3> ends;
  for (const auto& [enemy, point, enemyDistance] : targets) {
    // Rounding up leaves some damage near the limit: with damage 4 and distance 10, a target 5
    // units away takes 2, and one 9 units away takes 1 instead of 0.4.
    const float dealt = areaDamage ? std::ceil((1 - enemyDistance / distance) * damage) : damage;
    // The position is read before the strike, so the spawn needs nothing from an enemy that was
    // just killed.
    const vec3 position = enemy->Position();
    if (Combat::Strike(*enemy, dealt, aim.direction, knockback) && templateToSpawnOnEnemyKill)
      Combat::Spawn(*templateToSpawnOnEnemyKill, position);
    ends.push_back(point);
  }
  // Without a target the tracer ends at the obstacle, or at full range in the open; in the open no
  // impact is shown.
  if (ends.empty())
    ends.push_back(straight ? straight->point : aim.from + aim.direction * distance);
  if (straight || !targets.empty())
    for (vec3 end : ends) ShowImpact(end);
  if (areaDamage) ShowScatter(aim);
  return ends;
}

void WeaponHandler::ShowImpact(vec3 position) const {
  if (!particleTemplate) return;
  if (auto* puff =
          Combat::Spawn(*particleTemplate, position).GetInChildren<engine::ParticleSystem>())
    puff->PlayDetached();
}

/// Shows the impacts of pellets around the aim. They do no damage.
void WeaponHandler::ShowScatter(const Aim& aim) const {
  constexpr int Pellets = 5;
  const engine::Camera* camera = CameraHandle::Main();
  if (!camera) return;
  // The pellets hit a circle around the aim. Its radius is a third of `range`, as a fraction of the
  // screen's height.
  const float screenHeight = 2 * std::tan(glm::radians(camera->fieldOfView / 2));
  const engine::quat view = engine::LookRotation(aim.direction);
  for (int i = 0; i < Pellets; ++i) {
    // The offset lies one unit ahead, where the view is screenHeight high. A field of view of 60
    // degrees gives 1.155, so a range of 0.3 gives a radius of about 0.115.
    const engine::vec2 offset = engine::Random::InsideUnitCircle() * range * screenHeight / 3.0f;
    if (const auto hit = Aim{aim.from, view * vec3(offset, 1)}.Ray(distance))
      ShowImpact(hit->point);
  }
}
