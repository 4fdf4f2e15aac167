#pragma once

#include "combat/weapons/weapon_handler.h"

/// The machine gun of a tank, plane or helicopter. Each shot goes to a random enemy in its aim
/// circle. It damages only enemies, and no armoured ones.
class TankMachineGun : public WeaponHandler {
 public:
  float projectileSpread = 1.5f;  // the largest random deviation of a shot, in degrees
  DESCRIBE(TankMachineGun, WeaponHandler, projectileSpread)

  Crosshair::Found FindTargets(const Aim& aim) const override;

 protected:
  std::vector<engine::vec3> Shoot(const Aim& aim) override;
};
