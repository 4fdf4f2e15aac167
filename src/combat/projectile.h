// What flies by itself and strikes whatever it meets: arrows, darts, shells, bombs.
//
//   <object name="shell"> <Shell gravity="0" lifetime="3"> <explosion radius="3"/> </Shell> ...
//   </object>
//
//   auto& shell = *Combat::Appear(*shellTemplate, muzzle).Get<Shell>();
//   shell.victims = Combat::IsPlayer;
//   shell.Launch(muzzle, 50.0f * ahead, &Owner());
#pragma once

#include "combat/voxel_explosion.h"
#include "engine/bodies/physics.h"

/// Its object looks along its way, and may have a trail, which begins with the flight. It can't fly
/// through anything, however fast it is.
class Projectile : public engine::Component {
 public:
  float damage = 1, knockback = 1;
  float gravity = 9.81f;  // units a second, each second
  float lifetime = 8;     // seconds; nothing flies for ever
  float sticksFor = 0;    // seconds that it is still seen in the ground
  DESCRIBE(Projectile, engine::Component, damage, knockback, gravity, lifetime, sticksFor)

  /// Whom it can hurt; others only stop it.
  Combat::Victims victims = [](const engine::Object&) { return true; };

  /// Flies from there, in units a second, through the shooter and all below him. It is seen to
  /// leave from where its object is now, and to join its true way soon after.
  void Launch(engine::vec3 from, engine::vec3 velocity, const engine::Object* shooter = nullptr);
  bool isFlying() const { return isFlying_; }

  void OnFrame() override;

 protected:
  /// By itself it strikes what was hit, and goes.
  virtual void OnHit(const engine::Physics::Hit& hit);
  engine::vec3 velocity() const { return velocity_; }

 private:
  engine::vec3 place_{0}, velocity_{0}, aside_{0};
  engine::Ref<const engine::Object> shooter_;
  bool isFlying_ = false;
  float passed_ = 0;
};

/// Blows up where it hits. In water it throws up a splash, which whoever is near feels as well.
class Shell : public Projectile {
 public:
  VoxelExplosion explosion;
  bool digsDown = false, digsAllBlocks = false;
  DESCRIBE(Shell, Projectile, explosion, digsDown, digsAllBlocks)

  void OnFrame() override;

 protected:
  void OnHit(const engine::Physics::Hit& hit) override;
};

/// The streak of a shot that has hit already: <Tracer/> beside a LineRenderer.
class Tracer : public engine::Component {
 public:
  float speed = 160, length = 4;
  DESCRIBE(Tracer, engine::Component, speed, length)

  static void Show(const engine::Template& streak, engine::vec3 from, engine::vec3 to);
  void OnFrame() override;

 private:
  engine::vec3 from_{0}, to_{0};
  float flown_ = 0;
};
