// The hospital: its patients are the people and animals of the land, and the player is their
// doctor.
//
//   aims at somebody ill → Patient::TryToHeal → CurePatientState → PatientCured → his reward
//
// Who needs which piece of equipment, and what it costs, stands in the scene that has this service.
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
  int goldValue = 10, prestigeValue = 5;      // coins and experience for who heals it
  int upgradeIdNeededToHeal = 0;              // the place of the equipment in its list
  int minigameDificulty = 1;                  // 1 is the easiest
  std::shared_ptr<engine::Template> symptom;  // on the head, seen from afar
  bool isSuperstar = false;
  DESCRIBE(PatientConfig, void, goldValue, prestigeValue, upgradeIdNeededToHeal, minigameDificulty,
           symptom)

  static constexpr int HardestDifficulty = 5;
  int Difficulty() const { return isSuperstar ? HardestDifficulty : minigameDificulty; }
};

/// On the block of a thing that a good hospital has: who makes one has a more famous hospital.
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
    int prestigeRequirement = 1;    // the player's level
    int prestigeToAddOnUnlock = 0;  // experience, each time it is bought
    DESCRIBE(Upgrade, void, name, nameTranslationKey, icon, basePrice, baseUpgradePrice,
             prestigeRequirement, prestigeToAddOnUnlock)
    int level = 0;  // 0: not owned
  };
  std::vector<Upgrade> upgrades;
  std::vector<PatientConfig> patients;  // the first one is everybody's first patient
  std::shared_ptr<engine::Template> patientEquipmentIcon;  // what hovers over a patient
  engine::vec3 patientEquipmentIconOffset{0, 0.85f, 0};    // from the top of his head
  enum class PatientsType { Human, Animal, Everybody };
  PatientsType patientsType = PatientsType::Human;
  DESCRIBE(HospitalManager, Manager, upgrades, patients, patientEquipmentIcon,
           patientEquipmentIconOffset, patientsType)

  /// None in a game without a hospital.
  static HospitalManager* get();
  HospitalTutorial& hospitalTutorial() const;

  std::vector<const engine::Type*> GetDependencies() override;
  void Init() override;
  void AddPatient(engine::Object& creature) override;
  bool IsIll(const engine::Object& creature) override;
  void OnItemCrafted(const engine::Object& block) override;
  std::vector<PatientValues> GetPatientValues() override;
  std::vector<ItemValues> GetItemValues() override;

  /// What the next one falls ill with: something that can be healed, or needs the next equipment.
  PatientConfig GetDisese() const;

  // The cure
  static BarFight::Rules CureRules(int difficulty);
  /// Goes on where the player left this one.
  void SetPatient(Patient& patient);
  Patient* patient() const { return patient_; }
  const BarFight* fight() const { return fight_ ? &*fight_ : nullptr; }
  /// Real seconds; `held` while the player pours the medicine.
  void Pass(float seconds, bool held) {
    if (fight_) fight_->Pass(seconds, held);
  }
  void LeaveCure();
  void PatientCured();
  void PatientNotCured();

  struct Reward {
    int prestigeAdded = 0, coinsAdded = 0;
  };
  /// Of the last cure, until CleanUp.
  const std::optional<Reward>& reward() const { return reward_; }
  void AddReward(const Reward& reward);
  void CleanUp();

  // What the player has reached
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
  Purchase Buy(int index);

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
