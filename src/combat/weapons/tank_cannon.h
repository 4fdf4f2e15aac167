#pragma once

#include "combat/turret.h"
#include "combat/weapons/weapon.h"

/// What the player shoots with from his tank, ship or emplacement: the Turret beside it, or all
/// that are below it. They follow his look, and of several only those shoot that can turn there,
/// such as one side of a ship.
///
///   <Turret cooldown="1.5"> <gun shellTemplate="weapons/cannon-shell"/> </Turret> <TankCannon/>
class TankCannon : public Weapon {
 public:
  float shootRange = 90;      // it aims at nothing farther away
  float recoilStrength = 3;   // degrees that the view widens for a moment
  float recoilImpulse = 250;  // of what carries it
  /// With each shot rockets rise that hurt nobody, one from each of these places.
  std::vector<engine::Ref<engine::Object>> fakeBullets;
  std::shared_ptr<engine::Template> fakeBulletTemplate;  // a Projectile
  DESCRIBE(TankCannon, Weapon, shootRange, recoilStrength, recoilImpulse, fakeBullets,
           fakeBulletTemplate)

  void OnPress() override;
  Supply supply() const override;
  /// What a shot would hit now. The barrel is slower than the eyes.
  engine::vec3 AimsAt() const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  /// Those that can shoot at what he looks at.
  std::vector<Turret*> Covering() const;
  engine::Routine ShootFakeBullets();

  std::vector<engine::Ref<Turret>> turrets_;
  engine::vec3 looksAt_{0};
};
