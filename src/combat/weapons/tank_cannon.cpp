#include "combat/weapons/tank_cannon.h"

#include "common/scene/camera_handle.h"
#include "engine/bodies/body.h"
#include "engine/core/clock.h"
#include "player/cameras/camera_fov_animation.h"

REGISTER_COMPONENT(TankCannon)

using engine::vec3;

void TankCannon::OnCreated() {
  turret_ = Owner().Get<Turret>();
  tube_ = Owner().Find("tube");
}

Weapon::Supply TankCannon::supply() const {
  const float ready = turret_ ? turret_->loaded() : 0;
  return {.left = ready >= 1, .most = 1, .ready = ready};
}

void TankCannon::OnFrame() {
  Weapon::OnFrame();
  if (tube_) tube_->SetLocalPosition(-engine::Forward * kick());
  if (!turret_ || !Combat::IsPlayer(Owner())) return;
  const Aim aim = Aim::OfPlayer();
  const auto seen = aim.Ray(shootRange);
  turret_->AimAt(seen ? seen->point : aim.from + aim.ahead * shootRange, engine::Clock::Delta());
}

void TankCannon::OnPress() {
  if (!turret_ || !turret_->Shoot(Combat::IsNoFriend, Aim::Shooter())) return;
  constexpr float Back = 0.45f, Seconds = 0.3f;
  Kick(Back);
  if (auto* carrier = Owner().GetInParents<engine::Body>())
    carrier->AddForceAt(-turret_->muzzle().Forward() * recoilImpulse, turret_->muzzle().Position(),
                        engine::ForceMode::Impulse);
  if (engine::Camera* camera = CameraHandle::Main())
    camera->Owner().GetOrAdd<CameraFovAnimation>().StartAnimation(recoilStrength, Seconds);
}

vec3 TankCannon::AimsAt() const {
  const engine::Object& muzzle = turret_ ? turret_->muzzle() : Owner();
  const Aim aim{muzzle.Position(), muzzle.Forward()};
  const auto hit = aim.Ray(shootRange);
  return hit ? hit->point : aim.from + aim.ahead * shootRange;
}
