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
/// As far away and as high as somebody is, and to the side as the player looks: he aims ahead of
/// who moves, and needn't guess how far it is over the water.
vec3 BesideHim(const Aim& aim, vec3 him) {
  const vec3 way = him - aim.from, ahead = engine::Normalized(vec3(aim.ahead.x, 0, aim.ahead.z));
  return aim.from + ahead * std::hypot(way.x, way.z) + engine::Up * way.y;
}
}  // namespace

void TankCannon::OnCreated() {
  for (auto* turret : Owner().GetAllInChildren<Turret>()) turrets_.emplace_back(*turret);
}

std::vector<Turret*> TankCannon::Covering() const {
  std::vector<Turret*> covering;
  for (const auto& turret : turrets_)
    if (turret && (turrets_.size() == 1 || turret->Covers(looksAt_)))
      covering.push_back(turret.Get());
  return covering;
}

Weapon::Supply TankCannon::supply() const {
  const auto covering = Covering();
  Supply supply{.most = int(covering.size()), .ready = covering.empty() ? 0.0f : 1.0f};
  for (const Turret* turret : covering) {
    supply.left += turret->loaded() >= 1;
    supply.ready = std::min(supply.ready, turret->loaded());
  }
  return supply;
}

void TankCannon::OnFrame() {
  Weapon::OnFrame();
  if (!Combat::IsPlayer(Owner())) return;
  const Aim aim = Aim::OfPlayer();
  const auto seen = aim.Ray(shootRange);
  looksAt_ = seen ? seen->point : aim.from + aim.ahead * shootRange;
  if (AimRange() > 0)
    if (const auto found = Crosshair::FindTargets(aim, shootRange, AimRange()).hit; !found.empty())
      looksAt_ = BesideHim(aim, found.front().point);
  for (const auto& turret : turrets_)
    if (turret) turret->AimAt(looksAt_, engine::Clock::Delta());
}

void TankCannon::OnPress() {
  constexpr float Seconds = 0.3f;
  bool shot = false;
  for (Turret* turret : Covering()) {
    if (!turret->Shoot(Combat::IsNoFriend, Aim::Shooter())) continue;
    shot = true;
    if (auto* carrier = Owner().GetInParents<engine::Body>())
      carrier->AddForceAt(-turret->muzzle().Forward() * recoilImpulse, turret->muzzle().Position(),
                          engine::ForceMode::Impulse);
  }
  if (shot && fakeBulletTemplate) StartRoutine(ShootFakeBullets());
  if (engine::Camera* camera = shot ? CameraHandle::Main() : nullptr)
    camera->Owner().GetOrAdd<CameraFovAnimation>().StartAnimation(recoilStrength, Seconds);
}

engine::Routine TankCannon::ShootFakeBullets() {
  constexpr float Pause = 0.1f, Speed = 40, Strays = 2;
  const vec3 at = looksAt_;
  for (const auto& tube : fakeBullets) {
    co_await engine::Seconds(Pause);
    if (!tube) continue;
    const vec3 from = tube->Position(),
               way = engine::Normalized(at + Strays * engine::Random::InsideUnitSphere() - from);
    auto* rocket =
        Combat::Appear(*fakeBulletTemplate, from, engine::LookRotation(way)).Get<Projectile>();
    if (!rocket) continue;
    rocket->victims = [](const engine::Object&) { return false; };
    rocket->Launch(from, Speed * way, Aim::Shooter());
  }
}

vec3 TankCannon::AimsAt() const {
  const auto covering = Covering();
  if (covering.empty()) return looksAt_;
  const engine::Object& muzzle = covering.front()->muzzle();
  const Aim aim{muzzle.Position(), muzzle.Forward()};
  const auto hit = aim.Ray(shootRange);
  return hit ? hit->point : aim.from + aim.ahead * shootRange;
}
