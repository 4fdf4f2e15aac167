// The player's weapons, in editions with fights.
//
//   ArmedPlayer::get()->EquipDefaultWeapon();      // at dusk
//   ArmedPlayer::get()->Disarm();                  // at dawn
#pragma once

#include <map>

#include "combat/weapons/weapon.h"
#include "screens/play/gameplay_state_connector.h"
#include "worlds/storage/world_record.h"

/// The component on the player that holds a weapon and passes the attack button to it. An armed
/// player can't dig or build. It also stores his hit points and his vest with the world.
class ArmedPlayer : public engine::Component {
 public:
  /// The hand-held weapons; the first is the default.
  std::vector<std::shared_ptr<engine::Template>> weapons;
  engine::Ref<engine::Object> handle;  // the parent of the held weapon
  DESCRIBE(ArmedPlayer, engine::Component, weapons, handle)
  REQUIRED(handle)

  /// Returns the player's ArmedPlayer component; null in an edition without fights.
  static ArmedPlayer* get();

  /// The weapon in use; null while the player is unarmed.
  Weapon* weapon() const { return weapon_; }
  /// Equips the weapon that was used last, or else the first one that the player owns. Entering or
  /// leaving a vehicle goes back to the first.
  void EquipDefaultWeapon();
  void Disarm();
  void SwitchToNextWeapon() { Switch(1); }
  void SwitchToPreviousWeapon() { Switch(-1); }
  /// True if the player has another weapon to switch to.
  bool HasMoreThan1Weapons() const;

  // `weaponId` is the Weapon::id, which the weapon's recipe names, too.
  void EquipWeaponWithId(int weaponId);
  const Weapon* GetWeapon(int weaponId) const;

  /// Replaces the player's weapons by those mounted on the vehicle. An armed vehicle also makes him
  /// invulnerable; in one without weapons he is unarmed.
  void OnVehicleEnter(const std::vector<Weapon*>& mounted);
  /// Goes back to the hand-held weapons, and equips one if it is night.
  void OnVehicleExit();

  /// The player's body armour: the present and the maximum value of his Armor component, both 0 if
  /// he has none.
  struct Vest {
    float armor = 0, maxArmor = 0;
    DESCRIBE(Vest, void, armor, maxArmor)
    bool operator==(const Vest&) const = default;
  };
  Vest vest() const;
  /// Gives the player an Armor with these values, in place of his present one. A vest with no
  /// `armor` left removes it.
  void Wear(const Vest& vest);

  /// Plays the sound and camera shake of a hit on the player or his vehicle, and records it for the
  /// HUD's overlay. `direction` points away from the attacker.
  void OnHitEffects(engine::vec3 direction);
  /// The horizontal unit vector from the player towards his last attacker; zero before any hit.
  engine::vec3 attackedFrom() const { return attackedFrom_; }
  /// Seconds since an attacker last hit the player or his vehicle; infinite before any hit.
  float sinceHit() const { return sinceHit_; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override { PutAway(); }

 private:
  int WeaponCount() const;  // counts the vehicle's weapons while driving, else the player's
  bool CanEquipWeapon(int index) const;
  void Equip(int index);
  void PutAway();
  void Lower();
  void Switch(int step);
  void UseButtons();
  void GiveBackButtons();
  void PlaceInHand();
  void ShowSleeves(bool firstPerson);

  WorldRecord<Vest> storedVest_{"player.vest"};

  engine::Ref<Weapon> weapon_;
  std::vector<engine::Ref<Weapon>> mounted_;
  std::map<int, int> magazines_;  // the bullets left in each holstered gun, by weapon id
  bool isDriving_ = false;
  int currentWeapon_ = 0;
  engine::vec3 attackedFrom_{0};
  float sinceHit_ = INFINITY;
  float drawn_ = 0;  // the progress of drawing the weapon, 0..1
  States::Hidden hiddenTools_;
  Common::Claim attackOffered_;
};
