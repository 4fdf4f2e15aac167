#pragma once

#include "combat/voxel_explosion.h"
#include "combat/weapons/weapon.h"
#include "engine/bodies/body.h"
#include "engine/sound/sound.h"

/// Flies, rolls, and blows up after a while. Beside a kinematic Body, which it sets free.
///
///   auto& grenade = *Combat::Appear(*grenadeTemplate, hand).Get<Grenade>();
///   grenade.isFriendly = false;            // hurts the player, who is warned of it
///   grenade.Throw(hand, way * 10.0f, Owner());
class Grenade : public engine::Component {
 public:
  VoxelExplosion explosion;
  float explosionTime = 5;  // seconds of flight
  bool isFriendly = true;   // thrown by the player, or for him: goes off when it meets an enemy
  DESCRIBE(Grenade, engine::Component, explosion, explosionTime, isFriendly)

  void Throw(engine::vec3 from, engine::vec3 velocity, const engine::Object* thrower);
  /// 0..1 from the throw to the end.
  float progress() const { return flyingTime_ / explosionTime; }
  bool isFlying() const { return isFlying_; }

  void OnFrame() override;
  void OnContactBegin(const engine::Contact& contact) override;

 private:
  void Explode();
  bool isFlying_ = false;
  float flyingTime_ = 0;
};

/// Throws grenades, as many as the player has made.
class GrenadeController : public Weapon {
 public:
  std::shared_ptr<engine::Template> grenadeTemplate;
  float nextThrowCooldown = 1;  // seconds until the next one is in the hand
  float throwPower = 10;        // units a second
  float throwTime = 2;          // seconds from the press to the throw
  std::shared_ptr<engine::Sound> unlockSound, throwSound;  // played at the press, and at the throw
  DESCRIBE(GrenadeController, Weapon, grenadeTemplate, nextThrowCooldown, throwPower, throwTime,
           unlockSound, throwSound)
  REQUIRED(grenadeTemplate)

  void OnPress() override;
  Supply supply() const override;

  void OnStart() override { TakeNext(); }
  void OnFrame() override;

 private:
  void TakeNext();
  void ThrowIt();
  /// Of the recipe; -1 if this game has none.
  int CraftableId() const;

  engine::Ref<Grenade> grenade_;
  float throwTimer_ = 0, throwCooldown_ = 0;
};
