#include "combat/weapons/tank_machine_gun.h"

REGISTER_COMPONENT(TankMachineGun)

using engine::vec3;

namespace {
bool IsSoft(const engine::Object& object) {
  const auto* fighter = object.GetInParents<IFighting>();
  return fighter && fighter->IsEnemy() && !fighter->IsArmoured();
}
}  // namespace

std::vector<vec3> TankMachineGun::Shoot(const Aim& aim) {
  const float off = std::tan(glm::radians(projectileSpread));
  return WeaponHandler::Shoot(
      {aim.from, engine::Normalized(aim.ahead + off * engine::Random::InsideUnitSphere())});
}

std::vector<Crosshair::Target> TankMachineGun::FindTargets(
    const Aim& aim, const std::optional<engine::Physics::Hit>& straight) {
  auto [targets, outOfRange] = Crosshair::FindTargets(aim, distance, range);
  std::erase_if(targets, [](const auto& one) { return !IsSoft(*one.enemy); });
  missedByDistance_ = targets.empty() && outOfRange;
  if (!targets.empty()) return {targets[engine::Random::Range(0, int(targets.size()))]};
  if (straight && IsSoft(*straight->object))
    return {{straight->object, straight->point, straight->distance}};
  return {};
}
