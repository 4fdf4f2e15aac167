#include "combat/weapons/tank_cannon.h"

#include "combat/projectile.h"
#include "combat/weapons/crosshair.h"
#include "common/scene/camera_handle.h"
#include "engine/bodies/body.h"
#include "engine/core/clock.h"
#include "player/cameras/camera_fov_animation.h"

REGISTER_COMPONENT(TankCannon)

using engine::vec3;

namespace {
/// Returns the point in the aim direction that is as far away and as high as the enemy. So the
/// player only has to aim far enough ahead of a moving enemy, and needn't estimate the distance.
vec3 AtDistanceOf(vec3 enemy, const Aim& aim) {
  const vec3 offset = enemy - aim.from;
  const vec3 horizontal = engine::Normalized(vec3(aim.direction.x, 0, aim.direction.z));
  return aim.from + horizontal * std::hypot(offset.x, offset.z) + engine::Up * offset.y;
}
}  // namespace

void TankCannon::OnCreated() {
  for (auto* turret : Owner().GetAllInChildren<Turret>()) turrets_.emplace_back(*turret);
}

std::vector<Turret*> TankCannon::Covering() const {
  std::vector<Turret*> covering;
  for (const auto& turret : turrets_)
    if (turret && (turrets_.size() == 1 || turret->Covers(target_)))
      covering.push_back(turret.Get());
  return covering;
}

Weapon::Ammo TankCannon::ammo() const {
  const auto covering = Covering();
  Ammo ammo{.max = int(covering.size()), .ready = covering.empty() ? 0.0f : 1.0f};
  for (const Turret* turret : covering) {
    ammo.left += turret->ReloadProgress() >= 1;
    ammo.ready = std::min(ammo.ready, turret->ReloadProgress());
  }
  return ammo;
}

void TankCannon::OnFrame() {
  Weapon::OnFrame();
  if (!Combat::IsPlayer(Owner())) return;
  const Aim aim = Aim::OfPlayer();
  const auto hit = aim.Ray(shootRange);
  target_ = hit ? hit->point : aim.from + aim.direction * shootRange;
  if (AimRange() > 0)
    if (const auto found = Crosshair::FindTargets(aim, shootRange, AimRange()).hit; !found.empty())
      target_ = AtDistanceOf(found.front().point, aim);
  for (const auto& turret : turrets_)
    if (turret) turret->AimAt(target_, engine::Clock::Delta());
}

void TankCannon::OnPress() {
  constexpr float RecoilTime = 0.3f;  // seconds for which a shot changes the camera's field of view
  bool shot = false;
  for (Turret* turret : Covering()) {
    if (!turret->Shoot(Combat::IsNotFriendly, Aim::Shooter())) continue;
    shot = true;
    if (auto* carrier = Owner().GetInParents<engine::Body>())
      carrier->AddForceAt(-turret->muzzle().Forward() * recoilImpulse, turret->muzzle().Position(),
                          engine::ForceMode::Impulse);
  }
  if (shot && fakeBulletTemplate) StartRoutine(ShootFakeBullets());
  if (engine::Camera* camera = shot ? CameraHandle::Main() : nullptr)
    camera->Owner().GetOrAdd<CameraFovAnimation>().StartAnimation(recoilStrength, RecoilTime);
}

engine::Routine TankCannon::ShootFakeBullets() {
  // These rockets do no damage. One starts every Pause seconds. It flies Speed units a second, to a
  // random point within Spread units of the target.
  constexpr float Pause = 0.1f, Speed = 40, Spread = 2;
  const vec3 target = target_;
  for (const auto& tube : fakeBullets) {
    co_await engine::Seconds(Pause);
    if (!tube) continue;
    const vec3 from = tube->Position(),
               direction =
                   engine::Normalized(target + Spread * engine::Random::InsideUnitSphere() - from);
    auto* rocket =
        Combat::Spawn(*fakeBulletTemplate, from, engine::LookRotation(direction)).Get<Projectile>();
    if (!rocket) continue;
    rocket->victims = [](const engine::Object&) { return false; };
    rocket->Launch(from, Speed * direction, Aim::Shooter());
  }
}

vec3 TankCannon::BarrelTarget() const {
  const auto covering = Covering();
  if (covering.empty()) return target_;
  const engine::Object& muzzle = covering.front()->muzzle();
  const Aim aim{muzzle.Position(), muzzle.Forward()};
  const float distance = glm::distance(aim.from, target_);
  const auto hit = aim.Ray(distance);
  return hit ? hit->point : aim.from + aim.direction * distance;
}
