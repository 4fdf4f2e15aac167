// The hospital: its patients are the people and animals of the land, and the player is their
// doctor.
//
//   the player presses CURE → Patient::TryToHeal → CurePatientState → PatientCured
//
// The illnesses and the equipment are listed in editions/hospital/scenes/MainScene/hospital.xml.
#pragma once

#include <optional>

#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "framework/managers/manager.h"
#include "minigames/bar_fight.h"
#include "ports/hospital.h"

class HospitalTutorial;
class Patient;

/// A kind of illness.
struct PatientConfig {
  int goldValue = 10, prestigeValue = 5;  // the base coins and experience for a cure
  /// The equipment that cures this illness: an index into HospitalManager::upgrades.
  int upgradeIdNeededToHeal = 0;
  int minigameDificulty = 1;                  // the difficulty of the cure; 1 is the easiest
  std::shared_ptr<engine::Template> symptom;  // a model that is attached to the head
  bool isSuperstar = false;
  DESCRIBE(PatientConfig, void, goldValue, prestigeValue, upgradeIdNeededToHeal, minigameDificulty,
           symptom)

  static constexpr int HardestDifficulty = 5;
  int Difficulty() const { return isSuperstar ? HardestDifficulty : minigameDificulty; }
};

/// Marks a block whose crafting adds 1 to the hospital's prestige.
class IncreaseHospitalPrestige : public engine::Component {
 public:
  DESCRIBE(IncreaseHospitalPrestige, engine::Component)

  void Increase() const;
};

class HospitalManager : public Common::Managers::Manager, public Hospital {
 public:
  /// A piece of equipment. The player owns the first one from the start.
  struct Upgrade {
    std::string name, nameTranslationKey;
    std::shared_ptr<engine::Sprite> icon;
    int basePrice = 0, baseUpgradePrice = 0;
    int prestigeRequirement = 1;    // the player level needed to buy this equipment
    int prestigeToAddOnUnlock = 0;  // experience for each purchase or upgrade
    DESCRIBE(Upgrade, void, name, nameTranslationKey, icon, basePrice, baseUpgradePrice,
             prestigeRequirement, prestigeToAddOnUnlock)
    int level = 0;  // the equipment's level: 0 if not owned, 1 once bought, plus 1 for each upgrade
  };
  std::vector<Upgrade> upgrades;
  /// The illnesses; each piece of equipment must cure at least one.
  std::vector<PatientConfig> patients;
  /// The sign above a patient that shows the patient's health and the equipment needed.
  std::shared_ptr<engine::Template> patientEquipmentIcon;
  /// The offset of the sign above a patient from the top of the patient's head.
  engine::vec3 patientEquipmentIconOffset{0, 0.85f, 0};
  enum class PatientsType { Human, Animal, Everybody };
  PatientsType patientsType = PatientsType::Human;
  DESCRIBE(HospitalManager, Manager, upgrades, patients, patientEquipmentIcon,
           patientEquipmentIconOffset, patientsType)

  /// Returns the hospital's manager, or null in editions without a hospital.
  static HospitalManager* get();
  HospitalTutorial& hospitalTutorial() const;

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override;
  void AddPatient(engine::Object& creature) override;
  bool IsIll(const engine::Object& creature) override;
  void OnItemCrafted(const engine::Object& block) override;
  std::vector<PatientValues> GetPatientValues() override;
  std::vector<ItemValues> GetItemValues() override;

  /// Picks a random illness that the player's equipment cures. After the tutorial's first phase it
  /// may also pick one that needs the next piece of equipment, and may make the patient a
  /// superstar.
  PatientConfig GetDisese() const;

  // The cure
  static BarFight::Rules CureRules(int difficulty);
  /// Starts the cure minigame for a patient. An attempt that the player left goes on from its
  /// progress.
  void SetPatient(Patient& patient);
  Patient* patient() const { return patient_; }
  const BarFight* fight() const { return fight_ ? &*fight_ : nullptr; }
  /// Advances the cure minigame by real seconds. `held` is true while the player holds its button.
  void Pass(float seconds, bool held) {
    if (fight_) fight_->Pass(seconds, held);
  }
  void LeaveCure();
  void PatientCured();
  void PatientNotCured();

  struct Reward {
    int prestigeAdded = 0, coinsAdded = 0;
  };
  /// Returns the reward of the last cure. It is empty after CleanUp.
  const std::optional<Reward>& reward() const { return reward_; }
  void AddReward(const Reward& reward);
  void CleanUp();

  // The player's stored progress
  int curedPatients() const { return curedPatients_; }
  int curedStars() const { return curedStars_; }
  int hospitalPrestige() const { return hospitalPrestige_; }
  int coins() const { return coins_; }
  void IncreaseHospitalPrestige();
  void AddCoins(int amount);

  // The equipment
  int PriceOf(int index) const;
  bool AllUpgradesUnlocked() const;
  enum class Purchase { Done, TooFewCoins, PreviousIsMissing, TooLowLevel };
  /// Tells what Buy would do.
  Purchase Check(int index) const;
  Purchase Buy(int index);
  /// True if the player could buy a piece of equipment now that he doesn't own.
  bool IsNewEquipmentAffordable() const;

 private:
  void LoadSettingsFromModel();
  void Load();
  void Save() const;
  void IncreaseUpgradeLevel(int index);
  Reward RewardFor(const PatientConfig& illness) const;

  engine::Ref<Patient> patient_;
  std::optional<BarFight> fight_;
  std::optional<Reward> reward_;
  int curedPatients_ = 0, curedStars_ = 0, hospitalPrestige_ = 0, coins_ = 0;
};
DESCRIBE_ENUM_IN(HospitalManager, PatientsType, Human, Animal, Everybody)
