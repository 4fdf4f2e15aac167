#pragma once

#include "combat/turret.h"
#include "combat/weapons/weapon.h"

/// The main gun of the player's tank, ship or emplacement. It aims all Turrets on its object and
/// its children where the player looks. Only those that can turn there fire, such as one side of a
/// ship.
///
///   <Turret cooldown="1.5"> <gun shellTemplate="weapons/cannon-shell"/> </Turret> <TankCannon/>
class TankCannon : public Weapon {
 public:
  float shootRange = 90;  // how far away the point that the turrets aim at can be, in world units
  float recoilStrength = 3;   // the kick that a shot gives the field of view, in degrees
  float recoilImpulse = 250;  // the impulse that a shot gives the vehicle
  /// The launch points of harmless decorative rockets: each fires one with every shot.
  std::vector<engine::Ref<engine::Object>> fakeBullets;
  /// The Projectile template of the decorative rockets that `fakeBullets` launch; null for none.
  std::shared_ptr<engine::Template> fakeBulletTemplate;
  DESCRIBE(TankCannon, Weapon, shootRange, recoilStrength, recoilImpulse, fakeBullets,
           fakeBulletTemplate)

  void OnPress() override;
  Ammo ammo() const override;
  /// The point in line with the barrel, as far away as what the player aims at. It lags behind the
  /// crosshair while the barrel turns.
  engine::vec3 BarrelTarget() const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  /// The turrets that can turn to the point that the player looks at.
  std::vector<Turret*> Covering() const;
  engine::Routine ShootFakeBullets();

  std::vector<engine::Ref<Turret>> turrets_;
  engine::vec3 target_{0};  // the point that the turrets turn to
};
