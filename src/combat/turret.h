// The guns and turrets of soldiers, emplacements, tanks and ships. The player's hand-held weapons
// are in weapons/.
//
//   <Turret turnsBy="80" cooldown="2"> <gun shellTemplate="weapons/cannon-shell"/> </Turret>
//   <object name="base"> <object name="barrel"> <object name="Muzzle"/> </object> </object>
//
//   turret.AimAt(target, engine::Clock::Delta());     // in each frame, or each step
//   if (turret.IsAimedAt(target)) turret.Shoot(Combat::IsPlayer, &Owner());
#pragma once

#include "combat/strike.h"
#include "engine/sound/sound.h"

/// A gun's settings, and the code that fires it; components hold it as a field. It shoots hitscan
/// darts, or shells if it has a shellTemplate.
struct Gun {
  float damage = 1;              // the damage of one hitscan dart; a shell has its own damage
  float shootRange = 20;         // the range of a dart
  float shootMaxOffDegrees = 0;  // the largest random deviation of a shot
  /// The chance, 0..1, that a shot is aimed properly instead of missing on purpose.
  float chanceToHit = 1;
  /// The Tracer effect that draws the path of a hitscan dart.
  std::shared_ptr<engine::Template> shootTrailTemplate{};
  /// The Projectile that the gun fires; if null, the gun fires hitscan darts.
  std::shared_ptr<engine::Template> shellTemplate{};
  float shellSpeed = 50;  // a fired shell's speed in units a second
  std::shared_ptr<engine::Sound> shootSound{};
  DESCRIBE(Gun, void, damage, shootRange, shootMaxOffDegrees, chanceToHit, shootTrailTemplate,
           shellTemplate, shellSpeed, shootSound)

  /// Fires one shot from `muzzle` and plays its particles. The shot ignores `shooter` and its
  /// children. The first other collider stops it, and takes damage if `victims` accepts it.
  void Shoot(engine::Object& muzzle, engine::vec3 direction, const Combat::Victims& victims,
             const engine::Object* shooter) const;
};

/// Aims a Gun by turning the child "base" sideways and the child "barrel" up and down. An optional
/// child "tube" recoils at each shot. A cannon in a ship's right side has faces="90" aside="40".
class Turret : public engine::Component {
 public:
  Gun gun;
  float cooldown = 2;  // seconds from one shot to the next
  float turnsBy = 80;  // the turret's turning speed in degrees per second
  float faces = 0;     // the turret's resting yaw in degrees, relative to what it is mounted on
  float aside = 180;   // degrees that the turret can turn to each side of its resting yaw
  float lowest = -10, highest = 60;  // the limits of the barrel's elevation in degrees
  float turnBarrel = 0;  // degrees per second that the child "tube" spins while the turret aims
  DESCRIBE(Turret, engine::Component, gun, cooldown, turnsBy, faces, aside, lowest, highest,
           turnBarrel)

  /// Turns the turret towards `point` as far as it can in `seconds`.
  void AimAt(engine::vec3 point, float seconds);
  bool IsAimedAt(engine::vec3 point, float withinDegrees = 3) const;

  /// True if the turret can turn sideways far enough to face `point`. Range and elevation are
  /// ignored.
  bool Covers(engine::vec3 point) const;

  /// The turret's reload progress: 0 right after a shot, 1 when it can fire again.
  float ReloadProgress() const;
  /// Fires along the barrel. Returns false, and does nothing, during the cooldown.
  bool Shoot(const Combat::Victims& victims, const engine::Object* shooter);
  /// The object at the end of the barrel; its forward axis is the direction of a shot.
  engine::Object& muzzle() const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::vec3 LocalDirectionTo(engine::vec3 point) const;
  /// The yaw of a local direction relative to the turret's resting yaw, -180..180 degrees.
  float YawOf(engine::vec3 direction) const;

  engine::Ref<engine::Object> base_, barrel_, muzzle_, tube_;
  /// The turret's yaw from `faces` and the barrel's elevation, in degrees.
  float yaw_ = 0, elevation_ = 0;
  float recoil_ = 0;      // how far the child "tube" is pushed back now, in units
  float spin_ = 0;        // the spin angle of the child "tube", in degrees
  double readyTime_ = 0;  // the game time from which the turret can fire again
};
