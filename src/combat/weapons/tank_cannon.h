#pragma once

#include "combat/turret.h"
#include "combat/weapons/weapon.h"

/// What the player shoots with from his tank, ship or emplacement: beside a Turret, which follows
/// his look. Its "tube" is thrown back by a shot, and so is what carries it.
///
///   <Turret cooldown="1.5"> <gun shellTemplate="weapons/cannon-shell"/> </Turret> <TankCannon/>
class TankCannon : public Weapon {
 public:
  float shootRange = 90;      // it aims at nothing farther away
  float recoilStrength = 3;   // degrees that the view widens for a moment
  float recoilImpulse = 250;  // of what carries it
  DESCRIBE(TankCannon, Weapon, shootRange, recoilStrength, recoilImpulse)

  void OnPress() override;
  Supply supply() const override;
  /// What a shot would hit now. The barrel is slower than the eyes.
  virtual engine::vec3 AimsAt() const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<Turret> turret_;
  engine::Ref<engine::Object> tube_;
};
