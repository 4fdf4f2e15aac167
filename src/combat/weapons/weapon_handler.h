#pragma once

#include "combat/weapons/crosshair.h"
#include "engine/sound/sound.h"

/// A hitscan gun. It fires while the attack button is held, and reloads when it is empty. The
/// particles of its child "Muzzle" are the flash, and those of "EjectShell" the spent shells. An
/// Animator in it gets the triggers "shot" and "reload".
class WeaponHandler : public Weapon {
 public:
  float shootingRateHz = 1;  // shots a second
  float distance = 10;       // the range of a shot, in units
  float knockback = 1;       // multiplies the push that a target gets
  float recoilStrength = 2;  // the kick that a shot gives the field of view, in degrees
  /// A shot hits every target in the aim circle, with less damage at a distance.
  bool areaDamage = false;
  int magazineBulletsSize = 30;
  float reloadTime = 2;  // the seconds that reloading takes
  /// The name of the animation clip of a shot. The animator's float "VariableAnimSpeed" is set so
  /// that the clip lasts from one shot to the next.
  std::string shootStateName = "GunShot";
  std::shared_ptr<engine::Sound> shootClip, reloadClip;
  float timeBetweenShootSound = 0;  // the least seconds between two shot sounds
  std::shared_ptr<engine::Template> shootTrailTemplate;  // the Tracer of a shot
  std::shared_ptr<engine::Template> particleTemplate;    // the particles of an impact
  /// Spawned where a shot kills a target.
  std::shared_ptr<engine::Template> templateToSpawnOnEnemyKill;
  DESCRIBE(WeaponHandler, Weapon, shootingRateHz, distance, knockback, recoilStrength, areaDamage,
           magazineBulletsSize, reloadTime, shootStateName, shootClip, reloadClip,
           timeBetweenShootSound, shootTrailTemplate, particleTemplate, templateToSpawnOnEnemyKill)

  void OnPress() override;
  Ammo ammo() const override;
  /// Sets the number of bullets in the magazine.
  void SetBullets(int left) { magazineBulletsLeft_ = std::min(left, magazineBulletsSize); }
  /// The targets that a shot would hit now.
  virtual Crosshair::Found FindTargets(const Aim& aim) const;
  /// Seconds since the last shot whose only targets were out of range; infinite before the first.
  /// The HUD uses it to show a hint.
  float sinceOutOfRange() const { return sinceOutOfRange_; }

  void OnCreated() override;
  void OnFrame() override;

 protected:
  /// Deals the damage of one shot, and returns the end points of its tracers.
  virtual std::vector<engine::vec3> Shoot(const Aim& aim);
  const engine::Object& muzzle() const { return muzzle_ ? *muzzle_ : Owner(); }

 private:
  void ShowImpact(engine::vec3 position) const;
  void ShowScatter(const Aim& aim) const;

  engine::Ref<engine::Object> muzzle_, ejectShell_;
  int magazineBulletsLeft_ = 0;
  float coolDown_ = 0, reloadTimer_ = 0;  // seconds until the next shot, and until the reload ends
  float sinceOutOfRange_ = INFINITY;
  double lastSoundTime_ = -INFINITY;
};
