#include "vehicles/water/ship.h"

#include "combat/ship_damage.h"
#include "common/scene/camera_handle.h"
#include "engine/core/clock.h"
#include "player/cameras/camera_fov_animation.h"

REGISTER_COMPONENT(Ship)
REGISTER_COMPONENT(ShipCannonGroup)

using engine::vec3;

void Ship::OnLeave(Leaving how) {
  Boat::OnLeave(how);  // the crew is in the water now
  if (how == Leaving::Destroyed && chassis) SinkingShip::Begin(*chassis, sinksWith);
}

void Ship::OnDriver(bool sits) {
  if (sits) Tell("ship.controls", "Turn your side to them, look there, and fire with the left mouse button");
}

void ShipCannonGroup::OnCreated() {
  for (Turret* cannon : Owner().GetAllInChildren<Turret>()) cannons_.push_back(*cannon);
}

std::vector<Turret*> ShipCannonGroup::Bearing() const {
  constexpr float Within = 5;  // degrees
  std::vector<Turret*> bearing;
  for (Turret* cannon : cannons_)
    if (cannon && cannon->IsAimedAt(target_, Within)) bearing.push_back(cannon);
  return bearing;
}

void ShipCannonGroup::OnFrame() {
  Weapon::OnFrame();
  if (!Combat::IsPlayer(Owner())) return;
  const Aim aim = Aim::OfPlayer();
  const auto seen = aim.Ray(shootRange);
  target_ = seen ? seen->point : aim.from + aim.ahead * shootRange;
  for (Turret* cannon : cannons_)
    if (cannon) cannon->AimAt(target_, engine::Clock::Delta());
}

Weapon::Supply ShipCannonGroup::supply() const {
  Supply all{.most = int(cannons_.size()) / 2, .ready = 0};
  for (const Turret* cannon : Bearing()) {
    all.left += cannon->loaded() >= 1;
    all.ready = std::max(all.ready, cannon->loaded());
  }
  return all;
}

void ShipCannonGroup::OnPress() {
  std::vector<engine::Ref<Turret>> loaded;
  for (Turret* cannon : Bearing())
    if (cannon->loaded() >= 1) loaded.emplace_back(*cannon);
  if (loaded.empty() || loaded.size() < Bearing().size()) return;  // all of them, or none
  StartRoutine(Broadside(std::move(loaded)));
  constexpr float Seconds = 0.4f;
  if (engine::Camera* camera = CameraHandle::Main())
    camera->Owner().GetOrAdd<CameraFovAnimation>().StartAnimation(recoilStrength, Seconds);
}

/// One after the other, from bow to stern. The first answers the press at once.
engine::Routine ShipCannonGroup::Broadside(std::vector<engine::Ref<Turret>> loaded) {
  constexpr float OneByOne = 0.09f;
  for (const auto& cannon : loaded) {
    if (!cannon || !cannon->Shoot(Combat::IsNoFriend, Aim::Shooter())) continue;
    if (auto* ship = Owner().GetInParents<engine::Body>())
      ship->AddForce(-cannon->muzzle().Forward() * vec3(1, 0, 1) * recoilImpulse,
                     engine::ForceMode::Impulse);
    co_await engine::Seconds(OneByOne);
  }
}

vec3 ShipCannonGroup::AimsAt() const {
  const Turret* nearest = nullptr;
  float best = -2;
  for (const Turret* cannon : cannons_) {
    if (!cannon) continue;
    const engine::Object& muzzle = cannon->muzzle();
    const float fits = glm::dot(muzzle.Forward(), engine::Normalized(target_ - muzzle.Position()));
    if (fits > best) best = fits, nearest = cannon;
  }
  if (!nearest) return target_;
  const Aim aim{nearest->muzzle().Position(), nearest->muzzle().Forward()};
  const auto hit = aim.Ray(shootRange);
  return hit ? hit->point : aim.from + aim.ahead * shootRange;
}
