// The player as a fighter.
//
//   ArmedPlayer::get()->EquipDefaultWeapon();      // the night falls
//   ArmedPlayer::get()->Disarm();                  // and the day comes
#pragma once

#include <map>

#include "combat/weapons/weapon.h"
#include "screens/play/gameplay_state_connector.h"
#include "worlds/storage/world_record.h"

/// On the player, beside his Health and his Inventory: holds a weapon, and lets the attack button
/// use it. As long as he does, his hands neither dig nor build. His hit points and his vest are
/// kept with the world.
class ArmedPlayer : public engine::Component {
 public:
  std::vector<std::shared_ptr<engine::Template>> weapons;  // that he can hold; the first is usual
  engine::Ref<engine::Object> handle;                      // they hang below it
  DESCRIBE(ArmedPlayer, engine::Component, weapons, handle)
  REQUIRED(handle)

  /// None in a game without fights.
  static ArmedPlayer* get();

  /// None while he is unarmed.
  Weapon* weapon() const { return weapon_; }
  /// The one that he had last, if he still has it.
  void EquipDefaultWeapon();
  void Disarm();
  void SwitchToNextWeapon() { Switch(1); }
  void SwitchToPreviousWeapon() { Switch(-1); }
  /// There is another one to switch to.
  bool HasMoreThan1Weapons() const;

  // By the id that its recipe has
  void EquipWeaponWithId(int weaponId);
  const Weapon* GetWeapon(int weaponId) const;

  /// He drives something that has weapons: they take the place of his own, and it takes the hits.
  /// Without any he is unarmed. They are forgotten when it is gone.
  void OnVehicleEnter(const std::vector<Weapon*>& mounted);
  /// On his own feet again, and unarmed unless monsters are about.
  void OnVehicleExit();

  /// The values of the player's Armor; both are 0 without one.
  struct Vest {
    float armor = 0, maxArmor = 0;
    DESCRIBE(Vest, void, armor, maxArmor)
    bool operator==(const Vest&) const = default;
  };
  Vest vest() const;
  /// Replaces the player's Armor, or removes it.
  void Wear(const Vest& vest);

  /// He sees, hears and feels a blow, against himself or against what he drives. The direction
  /// leads away from the attacker.
  void OnHitEffects(engine::vec3 direction);
  /// Where the last blow came from, along the ground, and how many seconds ago.
  engine::vec3 attackedFrom() const { return attackedFrom_; }
  float sinceHit() const { return sinceHit_; }

  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override { PutAway(); }

 private:
  int Count() const;
  bool CanEquipWeapon(int place) const;
  void Equip(int place);
  void PutAway();
  void Lower();
  void Switch(int step);
  void UseButtons();
  void GiveBackButtons();
  void Hold();
  void ShowSleeves(bool fromInside);

  WorldRecord<Vest> storedVest_{"player.vest"};

  engine::Ref<Weapon> weapon_;
  std::vector<engine::Ref<Weapon>> mounted_;
  std::map<int, int> magazines_;  // what is left in the guns that he put away, by their ids
  bool isDriving_ = false;
  int currentWeapon_ = 0;
  engine::vec3 attackedFrom_{0};
  float sinceHit_ = INFINITY;
  float raised_ = 0;  // 0..1 from the belt to where it is held
  States::Hidden hiddenTools_;
  Common::Claim attackOffered_;
};
