#pragma once

#include "combat/voxel_explosion.h"
#include "combat/weapons/weapon.h"
#include "engine/bodies/body.h"
#include "engine/sound/sound.h"

/// A grenade that explodes some time after it is thrown. Needs a kinematic Body, which Throw makes
/// dynamic.
///
///   auto& grenade = *Combat::Spawn(*grenadeTemplate, hand).Get<Grenade>();
///   grenade.isFriendly = false;            // hurts the player; the HUD warns of it
///   grenade.Throw(hand, direction * 10.0f, Owner());
class Grenade : public engine::Component {
 public:
  VoxelExplosion explosion;
  float explosionTime = 5;  // seconds from the throw to the explosion
  /// If true, the grenade hurts enemies and explodes on touching one; if false, it hurts the
  /// player.
  bool isFriendly = true;
  DESCRIBE(Grenade, engine::Component, explosion, explosionTime, isFriendly)

  void Throw(engine::vec3 from, engine::vec3 velocity, const engine::Object* thrower);
  /// The fraction of the fuse that has burnt, 0..1.
  float progress() const { return flyingTime_ / explosionTime; }
  bool isFlying() const { return isFlying_; }

  void OnFrame() override;
  void OnContactBegin(const engine::Contact& contact) override;

 private:
  void Explode();
  bool isFlying_ = false;
  float flyingTime_ = 0;
};

/// The weapon that throws grenades. Each throw uses up one crafted grenade from the inventory.
class GrenadeController : public Weapon {
 public:
  std::shared_ptr<engine::Template> grenadeTemplate;
  float nextThrowCooldown = 1;  // seconds from a throw until the next grenade is in the hand
  float throwPower = 10;        // about the grenade's initial speed, in units per second
  float throwTime = 2;          // seconds from the press to the throw
  /// Played when a throw begins, and when the grenade leaves the hand.
  std::shared_ptr<engine::Sound> unlockSound, throwSound;
  DESCRIBE(GrenadeController, Weapon, grenadeTemplate, nextThrowCooldown, throwPower, throwTime,
           unlockSound, throwSound)
  REQUIRED(grenadeTemplate)

  void OnPress() override;
  Ammo ammo() const override;

  void OnStart() override { TakeNext(); }
  void OnFrame() override;

 private:
  void TakeNext();
  void ThrowIt();
  /// The id of the grenade's recipe; -1 if this edition has none.
  int CraftableId() const;

  engine::Ref<Grenade> grenade_;
  float throwTimer_ = 0, throwCooldown_ = 0;
};
