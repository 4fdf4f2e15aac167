/*
 * Directs fire at one random unarmoured enemy in the aim circle, or at one straight ahead if the
 * circle has none, and scatters the shots.
 */
#include "combat/weapons/tank_machine_gun.h"

REGISTER_COMPONENT(TankMachineGun)

using engine::vec3;

namespace {
/// Whether the machine gun can damage the object.
bool IsSoft(const engine::Object& object) {
  const auto* fighter = object.GetInParents<IFighting>();
  return fighter && fighter->IsEnemy() && !fighter->IsArmoured();
}
}  // namespace

std::vector<vec3> TankMachineGun::Shoot(const Aim& aim) {
  // For 1.5 degrees this is about 0.026, the longest offset added to a direction of length 1.
  const float spread = std::tan(glm::radians(projectileSpread));
  return WeaponHandler::Shoot(
      {aim.from, engine::Normalized(aim.direction + spread * engine::Random::InsideUnitSphere())});
}

Crosshair::Found TankMachineGun::FindTargets(const Aim& aim) const {
  Crosshair::Found found = Crosshair::FindTargets(aim, distance, AimRange());
  auto& targets = found.hit;
  // Filtering comes before the random choice, so an armoured enemy never takes the place of one
  // that can be hurt.
  std::erase_if(targets, [](const auto& target) { return !IsSoft(*target.enemy); });
  if (!targets.empty())
    targets = {targets[engine::Random::Range(0, int(targets.size()))]};
  else if (const auto straight = aim.Ray(distance); straight && IsSoft(*straight->object))
    targets = {{straight->object, straight->point, straight->distance}};
  return found;
}
