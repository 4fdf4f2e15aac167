// How everybody but the player's own hand shoots: soldiers, emplacements, tanks, ships, cannons.
//
//   <Turret turnsBy="80" cooldown="2"> <gun shellTemplate="weapons/cannon-shell"/> </Turret>
//   <object name="base"> <object name="barrel"> <object name="Muzzle"/> </object> </object>
//
//   turret.AimAt(target, engine::Clock::Delta());     // in each frame, or each step
//   if (turret.IsAimedAt(target)) turret.Shoot(Combat::IsPlayer, &Owner());
#pragma once

#include "combat/strike.h"
#include "engine/sound/sound.h"

/// A described field of whoever shoots.
struct Gun {
  float damage = 1;                                        // of a dart; a shell has its own
  float shootRange = 20;                                   // of a dart
  float shootMaxOffDegrees = 0;                            // from where it was aimed at
  float chanceToHit = 1;                                   // 0..1; the others fly past
  std::shared_ptr<engine::Template> shootTrailTemplate{};  // a Tracer, for darts: they hit at once
  std::shared_ptr<engine::Template> shellTemplate{};       // a Projectile, in place of the dart
  float shellSpeed = 50;                                   // units a second
  std::shared_ptr<engine::Sound> shootSound{};
  DESCRIBE(Gun, void, damage, shootRange, shootMaxOffDegrees, chanceToHit, shootTrailTemplate,
           shellTemplate, shellSpeed, shootSound)

  /// From the muzzle, whose particles flash, through the shooter and all below him. The first thing
  /// in its way stops a shot, and is hurt if it is a victim.
  void Shoot(engine::Object& muzzle, engine::vec3 ahead, const Combat::Victims& victims,
             const engine::Object* shooter) const;
};

/// Turns its "base" about its own upright axis, and the "barrel" upon it up and down. At first it
/// looks to the middle of what it can reach: a gun in the right side of a ship has faces="90"
/// aside="40". Each shot throws its "tube" back for a moment, which may also turn about itself
/// while it follows somebody.
class Turret : public engine::Component {
 public:
  Gun gun;
  float cooldown = 2;                // seconds from one shot to the next
  float turnsBy = 80;                // degrees a second
  float faces = 0;                   // degrees to the right of what carries it
  float aside = 180;                 // degrees that the base can turn to each side from there
  float lowest = -10, highest = 60;  // degrees that the barrel can rise
  float turnBarrel = 0;              // degrees a second that the tube turns about itself
  DESCRIBE(Turret, engine::Component, gun, cooldown, turnsBy, faces, aside, lowest, highest,
           turnBarrel)

  /// Turns towards that place for so many seconds.
  void AimAt(engine::vec3 point, float seconds);
  bool IsAimedAt(engine::vec3 point, float withinDegrees = 3) const;

  /// It can turn so far to the side.
  bool Covers(engine::vec3 point) const;

  /// 0..1 since the last shot.
  float loaded() const;
  /// False while it isn't loaded.
  bool Shoot(const Combat::Victims& victims, const engine::Object* shooter);
  /// The end of the barrel, which looks along it.
  engine::Object& muzzle() const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::vec3 WayTo(engine::vec3 point) const;
  /// From where it faces, -180..180.
  float YawOf(engine::vec3 way) const;

  engine::Ref<engine::Object> base_, barrel_, muzzle_, tube_;
  float yaw_ = 0, rise_ = 0;  // degrees; the first from where it faces
  float kick_ = 0;            // units that the tube is thrown back
  float turned_ = 0;          // degrees of the tube
  double loadedAt_ = 0;
};
