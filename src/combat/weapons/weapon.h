// What the player fights with: in his hand, or mounted on what he drives.
//
//   class WaterPistol : public Weapon {
//    public:
//     DESCRIBE(WaterPistol, Weapon)
//     void OnPress() override { ... }
//     Supply supply() const override { return {.left = drops_, .most = 20}; }
//   };
#pragma once

#include <optional>

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "engine/graphics/sprite.h"

/// Where the player's shots go: along the line through the middle of the picture, from his body on.
/// What stands between him and a camera behind him is in nobody's way.
struct Aim {
  engine::vec3 from{0}, ahead = engine::Forward;

  static Aim OfPlayer();
  /// What shots fly through: the player, or what carries him.
  static const engine::Object* Shooter();
  /// The first other thing on that line.
  std::optional<engine::Physics::Hit> Ray(float length) const;
};

class Weapon : public engine::Component {
 public:
  int id = 0;                                 // that its recipe has, too
  std::shared_ptr<engine::Sprite> sprite;     // on the attack button
  bool setSpriteOnAttackButton = true;        // false leaves the attack button its usual icon
  std::shared_ptr<engine::Sprite> crosshair;  // replaces the usual crosshair; null keeps it
  float damage = 1;
  float range = 0;                 // of its circle, for a mouse; see AimRange()
  bool isUnlockedAtStart = false;  // everybody has it
  bool canOwnMoreThanOne = false;  // they are used up
  DESCRIBE(Weapon, engine::Component, id, sprite, setSpriteOnAttackButton, crosshair, damage, range,
           isUnlockedAtStart, canOwnMoreThanOne)

  /// Called in each frame while the attack button is held, or isn't.
  virtual void OnPress() = 0;
  virtual void OnRelease() {}
  /// The player does something else, in the middle of it.
  virtual void OnLowered() {}

  /// How far from the middle of the picture it still finds its targets by itself, as a part of the
  /// picture's height; 0: it doesn't. A finger aims less exactly than a mouse.
  float AimRange() const;

  /// For the read-out.
  struct Supply {
    int left = 0, most = 0;
    float ready = 1;  // less while it is being loaded, 0..1
  };
  virtual Supply supply() const = 0;

  /// How far it is thrown back at this moment, in units. It is seen, and doesn't change the aim.
  float kick() const { return kick_; }
  /// The player looks through it, so that he doesn't see it.
  virtual bool scope() const { return false; }
  void OnFrame() override;

 protected:
  void Kick(float units) { kick_ = units; }
  /// Sets a trigger of the first Animator in the weapon, if it has one.
  void SetAnimationTrigger(std::string_view name) const;

 private:
  float kick_ = 0;
};
