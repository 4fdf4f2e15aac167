#pragma once

#include "combat/weapons/weapon_handler.h"

/// What keeps soldiers and monsters away from a tank, plane or helicopter. It sprays darts at
/// whatever enemies are in its circle, now at one and now at another; armour is too hard for it,
/// and nobody else is hurt.
class TankMachineGun : public WeaponHandler {
 public:
  float projectileSpread = 1.5f;  // degrees
  DESCRIBE(TankMachineGun, WeaponHandler, projectileSpread)

  Crosshair::Found FindTargets(const Aim& aim) const override;

 protected:
  std::vector<engine::vec3> Shoot(const Aim& aim) override;
};
