#pragma once

#include "framework/config/model_module.h"

namespace Common::Managers {

/// The settings of the hospital.
class HospitalModule : public ModelModule {
 public:
  HospitalModule();
  static const HospitalModule& Current();

  /// The width of the medicine bar in the cure minigame at difficulty 2, where the whole track is
  /// 900 wide.
  const Setting<float> GetMedWith{this, "hospital.minigame.med.width", 275};
  const Setting<float> GetSuperstarPatientChance{this, "hospital.superstar.patient.chance", 0.05f};
  const Setting<int> GetSuperstarBonusMultiplier{this, "hospital.superstar.bonus.multilpier", 10};
  /// A healed patient falls sick again when its health has sunk to this fraction of the maximum.
  const Setting<float> GetPatientSickNextTime{this, "hospital.patient.sick.nexttime", 0.75f};
  /// The seconds between two of the small, regular losses of health that an untamed patient
  /// suffers.
  const Setting<float> GetPatientSickTimer{this, "hospital.patient.sick.timer", 1};
  /// The hit points that a patient loses when a cure fails. It keeps at least 1.
  const Setting<float> GetPatientHealthDrop{this, "hospital.patient.health.drop", 1};
  /// The free coins that the hospital's upgrade panel offers, per level of the player.
  const Setting<int> GetBaseCoinsFromRewardedAd{this, "hospital.get.coins.rewarded.amount", 50};
  /// The progress with which the hospital's cure minigame starts, from 0 to 100.
  const Setting<float> GetMiniGameStartProgress{this, "hospital.minigame.start.progress", 25};
  const Setting<float> GetMiniGameAddingSpeed{this, "hospital.minigame.adding.speed", 0.55f};
  const Setting<float> GetMiniGameLosingSpeed{this, "hospital.minigame.losing.speed", 0.7f};
  /// The fraction by which a cure's reward grows with each upgrade of its equipment.
  const Setting<float> GetItemUpgradeBonus{this, "hospital.item.upgrade.bonus", 0.1f};
  const Setting<float> GetItemUpgradePriceMultiplier{this, "hospital.item.upgrade.price.multiplier",
                                                     1.5f};

  // The base coins and experience for curing illness i, and the index of the equipment that it
  // needs. i is an index into HospitalManager::patients.
  int GetPatientGoldValue(int i) const { return Indexed("patient.gold.value", i); }
  int GetPatientPrestigeValue(int i) const { return Indexed("patient.prestige.value", i); }
  int GetPatientItemNeededToHeal(int i) const { return Indexed("patient.item.needed.to.heal", i); }

  // The base prices of equipment i, the player level that it needs, and the experience for buying
  // it. i is an index into HospitalManager::upgrades.
  int GetItemBasePrice(int i) const { return Indexed("item.base.price", i); }
  int GetItemBaseUpgradePrice(int i) const { return Indexed("item.base.upgrade.price", i); }
  int GetItemPrestigeLevelRequirement(int i) const {
    return Indexed("item.prestige.level.requirement", i);
  }
  int GetItemPrestigeOnUnlock(int i) const { return Indexed("item.prestige.on.unlock", i); }

 private:
  static std::string KeyFor(const char* what, int i) {
    return "hospital." + std::string(what) + "." + std::to_string(i);
  }
  int Indexed(const char* what, int i) const { return settings().GetInt(KeyFor(what, i)); }
};

}  // namespace Common::Managers
