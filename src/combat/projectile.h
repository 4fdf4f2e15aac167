// Projectiles: arrows, darts, shells and bombs.
//
//   <object name="shell"> <Shell gravity="0" lifetime="3"> <explosion radius="3"/> </Shell> ...
//   </object>
//
//   auto& shell = *Combat::Spawn(*shellTemplate, muzzle).Get<Shell>();
//   shell.victims = Combat::IsPlayer;
//   shell.Launch(muzzle, 50.0f * direction, &Owner());
#pragma once

#include "combat/voxel_explosion.h"
#include "engine/bodies/physics.h"

/// Flies on a ballistic path and damages the first thing it hits. It moves by raycasts, so it can't
/// tunnel through anything. A TrailRenderer on its object is switched on at the launch.
class Projectile : public engine::Component {
 public:
  float damage = 1, knockback = 1;
  float gravity = 9.81f;  // units per second squared
  float lifetime = 8;     // seconds of flight after which it is destroyed
  /// Seconds that the projectile stays stuck in an object without Health; 0 destroys it on impact.
  float sticksFor = 0;
  DESCRIBE(Projectile, engine::Component, damage, knockback, gravity, lifetime, sticksFor)

  /// Selects the objects that the projectile damages. Others stop it without taking damage.
  Combat::Victims victims = [](const engine::Object&) { return true; };

  /// Starts the flight at `from`, ignoring the colliders of `shooter` and its children. The model
  /// starts at its current position, and joins the real path within 0.2 seconds.
  void Launch(engine::vec3 from, engine::vec3 velocity, const engine::Object* shooter = nullptr);
  bool isFlying() const { return isFlying_; }

  void OnFrame() override;

 protected:
  /// Called at the impact. By default it damages what was hit, and destroys the projectile.
  virtual void OnHit(const engine::Physics::Hit& hit);
  engine::vec3 velocity() const { return velocity_; }

 private:
  engine::vec3 position_{0}, velocity_{0};  // the flight path, which the model joins after launch
  engine::vec3 modelOffset_{0};             // the model's offset from that position at the launch
  engine::Ref<const engine::Object> shooter_;
  bool isFlying_ = false;
  float flightTime_ = 0;  // seconds
};

/// A projectile that explodes on impact, or with a splash when it enters water.
class Shell : public Projectile {
 public:
  VoxelExplosion explosion;
  bool digsDown = false, digsAllBlocks = false;
  DESCRIBE(Shell, Projectile, explosion, digsDown, digsAllBlocks)

  void OnFrame() override;

 protected:
  void OnHit(const engine::Physics::Hit& hit) override;
};

/// The visible streak of a hitscan shot; it does no damage. Needs a LineRenderer on its object.
class Tracer : public engine::Component {
 public:
  float speed = 160, length = 4;
  DESCRIBE(Tracer, engine::Component, speed, length)

  static void Show(const engine::Template& streak, engine::vec3 from, engine::vec3 to);
  void OnFrame() override;

 private:
  engine::vec3 from_{0}, to_{0};
  float flown_ = 0;  // the distance that the front of the streak has flown, in units
};
