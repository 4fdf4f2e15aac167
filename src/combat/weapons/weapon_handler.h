#pragma once

#include "combat/weapons/crosshair.h"
#include "engine/sound/sound.h"

/// A gun: shoots at its own rate while the button is held, and loads itself when it is empty. The
/// shot hits at once; a streak shows its way. Needs a child "Muzzle", whose particles flash; those
/// of an "EjectShell" are empty shells.
class WeaponHandler : public Weapon {
 public:
  float shootingRateHz = 1;  // shots a second
  float distance = 10;       // that it reaches
  float knockback = 1;       // of who is hit
  float recoilStrength = 2;  // degrees that the view widens for a moment
  bool areaDamage = false;   // hits all in its circle, the less the farther away they are
  int magazineBulletsSize = 30;
  float reloadTime = 2;  // seconds
  /// The animation clip of one shot. The float "VariableAnimSpeed" is set so that it fits one shot.
  std::string shootStateName = "GunShot";
  std::shared_ptr<engine::Sound> shootClip, reloadClip;
  float timeBetweenShootSound = 0;                       // seconds at least; so a quick gun hums
  std::shared_ptr<engine::Template> shootTrailTemplate;  // with a Tracer
  std::shared_ptr<engine::Template> particleTemplate;    // where it hits
  std::shared_ptr<engine::Template> templateToSpawnOnEnemyKill;  // where somebody died of it
  DESCRIBE(WeaponHandler, Weapon, shootingRateHz, distance, knockback, recoilStrength, areaDamage,
           magazineBulletsSize, reloadTime, shootStateName, shootClip, reloadClip,
           timeBetweenShootSound, shootTrailTemplate, particleTemplate, templateToSpawnOnEnemyKill)

  void OnPress() override;
  Supply supply() const override;
  /// What is in the magazine.
  void SetBullets(int left) { magazineBulletsLeft_ = std::min(left, magazineBulletsSize); }
  /// Whom a shot would hit now.
  virtual Crosshair::Found FindTargets(const Aim& aim) const;
  /// Seconds since a shot that found somebody, but too far away. For the read-out.
  float sinceOutOfRange() const { return sinceOutOfRange_; }

  void OnCreated() override;
  void OnFrame() override;

 protected:
  /// Hurts what it hits. Tells where the streaks end.
  virtual std::vector<engine::vec3> Shoot(const Aim& aim);
  const engine::Object& muzzle() const { return muzzle_ ? *muzzle_ : Owner(); }

 private:
  void ShowImpact(engine::vec3 place) const;
  void ShowScatter(const Aim& aim) const;

  engine::Ref<engine::Object> muzzle_, ejectShell_;
  int magazineBulletsLeft_ = 0;
  float coolDown_ = 0, reloadTimer_ = 0;  // seconds left
  float sinceOutOfRange_ = INFINITY;
  double lastSoundTime_ = -INFINITY;
};
