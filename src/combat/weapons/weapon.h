// The base class of the player's weapons, hand-held or mounted on a vehicle.
//
//   class WaterPistol : public Weapon {
//    public:
//     DESCRIBE(WaterPistol, Weapon)
//     void OnPress() override { ... }
//     Ammo ammo() const override { return {.left = drops_, .max = 20}; }
//   };
#pragma once

#include <optional>

#include "combat/strike.h"
#include "engine/bodies/physics.h"
#include "engine/graphics/sprite.h"

/// The ray that the player's shots follow: through the centre of the screen, but starting at his
/// body, so that nothing between him and a third-person camera blocks it.
struct Aim {
  engine::vec3 from{0}, direction = engine::Forward;

  static Aim OfPlayer();
  /// The object that the player's shots ignore: his vehicle, or else the player.
  static const engine::Object* Shooter();
  /// Returns the first hit of the aim ray within `length` units, ignoring the player or his
  /// vehicle; none if nothing is hit.
  std::optional<engine::Physics::Hit> Ray(float length) const;
};

class Weapon : public engine::Component {
 public:
  int id = 0;  // the weapon's id; equals Craftable::weaponId of its recipe
  std::shared_ptr<engine::Sprite> sprite;     // the weapon's icon in the HUD
  bool setSpriteOnAttackButton = true;        // false leaves the attack button its usual icon
  std::shared_ptr<engine::Sprite> crosshair;  // replaces the usual crosshair; null keeps it
  bool hidePlayerHands = false;               // hides the player's arms while this weapon is held
  float damage = 1;
  /// The aim assist's base radius, as a fraction of the screen's height; see AimRange.
  float range = 0;
  bool isUnlockedAtStart = false;  // the player owns this weapon without crafting it
  bool canOwnMoreThanOne = false;  // true for weapons that are used up, such as grenades
  DESCRIBE(Weapon, engine::Component, id, sprite, setSpriteOnAttackButton, crosshair,
           hidePlayerHands, damage, range, isUnlockedAtStart, canOwnMoreThanOne)

  /// Fires or charges the weapon. It is called in every frame while the attack button is held, and
  /// OnRelease in the other frames.
  virtual void OnPress() = 0;
  virtual void OnRelease() {}
  /// Cancels a draw or a zoom. It is called when the weapon is put away, and in every frame while
  /// another screen is open.
  virtual void OnLowered() {}

  /// The radius of the aim assist as a fraction of the screen's height; 0 means no assist. It is
  /// larger on a touch screen.
  float AimRange() const;

  /// The ammunition, as the HUD shows it (read_outs.cpp).
  struct Ammo {
    int left = 0, max = 0;
    float ready = 1;  // the weapon's reload progress, 0..1; 1 when not reloading
  };
  virtual Ammo ammo() const = 0;

  /// How far the recoil has pushed the model back at this moment. It doesn't affect the aim.
  float kick() const { return kick_; }
  /// True while the player looks through the weapon's scope; the model is hidden then.
  virtual bool scope() const { return false; }
  void OnFrame() override;

 protected:
  void Kick(float units) { kick_ = units; }
  /// Sets a trigger of the first Animator in the weapon, if it has one.
  void SetAnimationTrigger(std::string_view name) const;

 private:
  float kick_ = 0;
};
