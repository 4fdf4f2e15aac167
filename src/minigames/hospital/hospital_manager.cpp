/*
 * Keeps the hospital's coins, prestige, equipment and counts of cures, chooses illnesses, and sets
 * up and settles each cure. Init fills in prices and rewards from HospitalModule and then the
 * saved state from the store. For a cure, SetPatient creates the fight, PatientCured or
 * PatientNotCured settles it, LeaveCure keeps the progress of an unfinished one, and CleanUp drops
 * the patient and the reward. Changes to coins, prestige and equipment levels end in Save, which
 * writes the whole state.
 */
#include "minigames/hospital/hospital_manager.h"

#include <algorithm>

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/stats/stats_manager.h"
#include "minigames/hospital/hospital_module.h"
#include "minigames/hospital/hospital_tutorial.h"
#include "minigames/hospital/patient.h"
#include "player/progress/progress_counter.h"
#include "player/progress/progress_manager.h"

REGISTER_COMPONENT(HospitalManager)
REGISTER_COMPONENT(IncreaseHospitalPrestige)

using Common::Managers::HospitalModule, Common::Managers::StatsManager;
namespace Store = engine::Store;

namespace {
// These are the keys of saved games. Changing one, even the doubled word in the last, would make
// players lose the value stored under it.
constexpr auto Coins = "hospital.coins", CuredPatients = "hospital.cured.patients",
               CuredStars = "hospital.cured.stars", Prestige = "hospital.hospital.prestige";

// Levels are stored by position, so reordering `upgrades` would give a saved level to another
// item.
std::string LevelKey(std::size_t index) { return "hospital.upgrades." + std::to_string(index); }
}  // namespace

// Null in a game without a hospital, so code that can run there must check the result.
HospitalManager* HospitalManager::get() {
  return Contains<HospitalManager>() ? &Get<HospitalManager>() : nullptr;
}

std::vector<const engine::Type*> HospitalManager::GetDependencies() {
  return {&engine::Type::Of<Gameplay::ModelManager>(), &engine::Type::Of<ProgressManager>()};
}

// The tutorial component is added to the manager's object on first use, so callers needn't check
// for it.
HospitalTutorial& HospitalManager::hospitalTutorial() const {
  return Owner().GetOrAdd<HospitalTutorial>();
}

void HospitalManager::Init() {
  LoadSettingsFromModel();
  Load();
}

// The next two functions return default values for the configuration. The scene file sets them.

std::vector<Hospital::PatientValues> HospitalManager::GetPatientValues() {
  std::vector<PatientValues> all;
  for (const auto& kind : patients)
    all.push_back({kind.goldValue, kind.prestigeValue, kind.upgradeIdNeededToHeal});
  return all;
}

std::vector<Hospital::ItemValues> HospitalManager::GetItemValues() {
  std::vector<ItemValues> all;
  for (const Upgrade& upgrade : upgrades)
    all.push_back({upgrade.basePrice, upgrade.baseUpgradePrice, upgrade.prestigeRequirement,
                   upgrade.prestigeToAddOnUnlock});
  return all;
}

void HospitalManager::LoadSettingsFromModel() {
  // Replaces the scene's values entry by entry. The scene still decides how many patients and
  // upgrades there are.
  for (int i = 0; i < std::ssize(patients); ++i) {
    patients[i].goldValue = HospitalModule::Current().GetPatientGoldValue(i);
    patients[i].prestigeValue = HospitalModule::Current().GetPatientPrestigeValue(i);
    patients[i].upgradeIdNeededToHeal = HospitalModule::Current().GetPatientItemNeededToHeal(i);
  }
  for (int i = 0; i < std::ssize(upgrades); ++i) {
    upgrades[i].basePrice = HospitalModule::Current().GetItemBasePrice(i);
    upgrades[i].baseUpgradePrice = HospitalModule::Current().GetItemBaseUpgradePrice(i);
    upgrades[i].prestigeRequirement = HospitalModule::Current().GetItemPrestigeLevelRequirement(i);
    upgrades[i].prestigeToAddOnUnlock = HospitalModule::Current().GetItemPrestigeOnUnlock(i);
  }
}

void HospitalManager::Load() {
  coins_ = Store::GetInt(Coins);
  curedPatients_ = Store::GetInt(CuredPatients);
  curedStars_ = Store::GetInt(CuredStars);
  hospitalPrestige_ = Store::GetInt(Prestige);
  // In a new game the first item starts at level 1 and the others at 0. GetDisese relies on an
  // owned item: in the first tutorial phase its list of illnesses would otherwise be empty.
  for (std::size_t i = 0; i < upgrades.size(); ++i)
    upgrades[i].level = Store::GetInt(LevelKey(i), i == 0);
}

void HospitalManager::Save() const {
  Store::Set(Coins, coins_);
  Store::Set(CuredPatients, curedPatients_);
  Store::Set(CuredStars, curedStars_);
  Store::Set(Prestige, hospitalPrestige_);
  for (std::size_t i = 0; i < upgrades.size(); ++i) Store::Set(LevelKey(i), upgrades[i].level);
  Store::WriteSoon();  // so that nothing is lost if the game is killed
}

// Patients

void HospitalManager::AddPatient(engine::Object& creature) {
  using enum AnimalMob::AnimalLogic;
  const auto& mob = *creature.Get<AnimalMob>();
  // The player can't get close to flying and swimming animals.
  const bool walks = mob.logic != FLY_AROUND && mob.logic != SWIM_AROUND;
  // Everybody admits people and animals alike. Human admits only people, and any other setting
  // only those who aren't human.
  const bool fits = patientsType == PatientsType::Everybody ||
                    mob.IsHuman() == (patientsType == PatientsType::Human);
  if (walks && fits) creature.Add<Patient>();
}

bool HospitalManager::IsIll(const engine::Object& creature) {
  const auto* patient = creature.Get<Patient>();
  return patient && patient->gotDisese();
}

// Draws an item of equipment first and then one of the patient kinds that need it. Items are thus
// equally likely, however many kinds belong to each.
PatientConfig HospitalManager::GetDisese() const {
  std::vector<int> diseases;
  const bool pastFirstPhase = hospitalTutorial().IsFirstTutorialPhaseCompleted();
  // One illness can occur for which the player has no equipment yet, but not in the first phase.
  bool mayAddNext = pastFirstPhase;
  // The exchange runs only for items not owned, and yields true just once. With levels 2, 1, 0, 0
  // the list is 0, 1, 2 after the first phase, and 0, 1 during it.
  for (int i = 0; i < std::ssize(upgrades); ++i)
    if (upgrades[i].level > 0 || std::exchange(mayAddNext, false)) diseases.push_back(i);
  const int disease = diseases[engine::Random::Range(0, int(diseases.size()))];
  std::vector<PatientConfig> kinds;
  std::ranges::copy_if(patients, std::back_inserter(kinds), [&](const PatientConfig& kind) {
    return kind.upgradeIdNeededToHeal == disease;
  });
  // No kind needs the drawn item, so the first one stands in, without the draw for a superstar.
  // `patients` must not be empty.
  if (kinds.empty()) return patients.front();
  PatientConfig kind = kinds[engine::Random::Range(0, int(kinds.size()))];
  kind.isSuperstar = pastFirstPhase && engine::Random::Value() <
                                           HospitalModule::Current().GetSuperstarPatientChance();
  return kind;
}

void IncreaseHospitalPrestige::Increase() const {
  if (HospitalManager* hospital = HospitalManager::get()) hospital->IncreaseHospitalPrestige();
}

void HospitalManager::OnItemCrafted(const engine::Object& block) {
  // The leading :: is needed, because inside this class the plain name means the member function
  // and not the component.
  if (const auto* prestige = block.Get<::IncreaseHospitalPrestige>()) prestige->Increase();
}

void HospitalManager::IncreaseHospitalPrestige() {
  ++hospitalPrestige_;
  Save();
}

// The cure

BarFight::Rules HospitalManager::CureRules(int difficulty) {
  // The widths of the track and of the virus on it, how much narrower the player's bar gets with
  // each level of difficulty, and how much faster the virus gets. The rules need all widths as
  // fractions of the track.
  constexpr float Track = 900, Virus = 90, NarrowerBy = 20, SpeedPerDifficulty = 0.05f;
  const float difficultyFactor = float(difficulty);
  // Difficulty 2 gives the configured width, and each level above it takes 20 off. With a
  // configured width of 200, difficulty 3 gives (200 - 20) / 900 = 0.2 of the track.
  const float medicine =
      (HospitalModule::Current().GetMedWith() - (difficultyFactor - 2) * NarrowerBy) / Track;
  // At difficulty 3 the virus is 0.1 wide and moves at 0.15, while gain and loss are a third of
  // their configured speeds. Difficulty must be above 0, since both are divided by it. For a bar
  // of 0.2, `lowest` is 0.2 / 0.9, about 0.22.
  return {.bar = medicine,
          .mark = Virus / Track,
          .markSpeed = difficultyFactor * SpeedPerDifficulty,
          // The virus never moves so low that it touches the resting bar.
          .lowest = medicine / (1 - Virus / Track),
          .gain = HospitalModule::Current().GetMiniGameAddingSpeed() / difficultyFactor,
          .loss = HospitalModule::Current().GetMiniGameLosingSpeed() / difficultyFactor,
          .start = HospitalModule::Current().GetMiniGameStartProgress()};
}

void HospitalManager::SetPatient(Patient& patient) {
  auto rules = CureRules(patient.patientConfig().Difficulty());
  // An interrupted cure resumes where LeaveCure stored it. Zero means that there is nothing to
  // resume, and the configured start applies.
  if (patient.healedSoFar > 0) rules.start = patient.healedSoFar;
  // During the first tutorial phase a cure can't be lost, so a beginner may take as long as he
  // needs.
  rules.canBeLost = hospitalTutorial().IsFirstTutorialPhaseCompleted();
  patient_ = patient;
  fight_.emplace(rules);
}

// Stores progress only while a fight exists. PatientCured and PatientNotCured reset it, so a
// settled cure leaves nothing to resume. The patient may have vanished meanwhile, hence the second
// check.
void HospitalManager::LeaveCure() {
  if (fight_ && patient_) patient_->healedSoFar = fight_->Progress();
  fight_.reset();
}

void HospitalManager::PatientCured() {
  const PatientConfig illness = patient_->patientConfig();
  // Both counters must rise before AddReward, whose Save writes them to the store.
  ++curedPatients_;
  curedStars_ += illness.isSuperstar;
  hospitalTutorial().TryToFinishTutorial(illness.isSuperstar);
  reward_ = RewardFor(illness);
  AddReward(*reward_);
  patient_->HealUp();
  // Only the fight ends here. `patient_` and `reward_` stay for the popup, which calls CleanUp
  // when it closes.
  fight_.reset();
  Get<StatsManager>().MinigameFinished(StatsManager::MinigameType::HEAL, true);
  if (auto* counter = ProgressCounter::get()) counter->Increment(Countables::MINIGAMES_PLAYED);
}

void HospitalManager::PatientNotCured() {
  patient_->HealthDrop(HospitalModule::Current().GetPatientHealthDrop());
  // The next attempt begins at the configured start instead of at the lost fight's progress.
  patient_->healedSoFar = 0;
  fight_.reset();
  Get<StatsManager>().MinigameFinished(StatsManager::MinigameType::HEAL, false);
}

HospitalManager::Reward HospitalManager::RewardFor(const PatientConfig& illness) const {
  const int level = upgrades[illness.upgradeIdNeededToHeal].level;
  // Level 1 pays the base value, and each further level adds the configured bonus. At 0.125 per
  // level, level 3 gives 1.25.
  const float bonus = 1 + HospitalModule::Current().GetItemUpgradeBonus() * float(level - 1);
  // The star's multiplier applies after rounding down: a base of 10 with a bonus of 1.25 gives 12,
  // and with a multiplier of 10 it gives 120, not 125.
  const int multiplier =
      illness.isSuperstar ? HospitalModule::Current().GetSuperstarBonusMultiplier() : 1;
  // The 0.001 makes up for rounding errors in `bonus`, because int() rounds down.
  auto value = [&](int base) { return int(bonus * float(base) + 0.001f) * multiplier; };
  return {value(illness.prestigeValue), value(illness.goldValue)};
}

// Prestige counts as the player's experience, whereas coins belong to the hospital. The popup
// calls this a second time to double a reward.
void HospitalManager::AddReward(const Reward& reward) {
  Get<ProgressManager>().IncreaseExperience(reward.prestigeAdded);
  AddCoins(reward.coinsAdded);
}

void HospitalManager::CleanUp() {
  reward_.reset();
  patient_ = nullptr;
}

void HospitalManager::AddCoins(int amount) {
  coins_ += amount;
  Save();
}

// Equipment

int HospitalManager::PriceOf(int index) const {
  const Upgrade& upgrade = upgrades[index];
  if (upgrade.level == 0) return upgrade.basePrice;
  // The price of an upgrade grows with the level already owned: a base of 100 at level 2 with a
  // multiplier of 1.5 costs 300. Fractions are cut off.
  return int(HospitalModule::Current().GetItemUpgradePriceMultiplier() *
             float(upgrade.level * upgrade.baseUpgradePrice));
}

bool HospitalManager::AllUpgradesUnlocked() const {
  return std::ranges::all_of(upgrades, [](const Upgrade& upgrade) { return upgrade.level > 0; });
}

// Changes nothing, and reports the first obstacle in this order: player level, coins, previous
// item. The player's level matters only for an item not yet owned.
HospitalManager::Purchase HospitalManager::Check(int index) const {
  const Upgrade& wanted = upgrades[index];
  if (wanted.level == 0 && Get<ProgressManager>().level() < wanted.prestigeRequirement)
    return Purchase::TooLowLevel;
  if (coins_ < PriceOf(index)) return Purchase::TooFewCoins;
  if (index > 0 && upgrades[index - 1].level == 0) return Purchase::PreviousIsMissing;
  return Purchase::Done;
}

HospitalManager::Purchase HospitalManager::Buy(int index) {
  if (const Purchase refusal = Check(index); refusal != Purchase::Done) return refusal;
  // The price depends on the current level, so it must be taken before IncreaseUpgradeLevel, or
  // the player would pay for the level after. That call also saves the reduced coins.
  coins_ -= PriceOf(index);
  Get<ProgressManager>().IncreaseExperience(upgrades[index].prestigeToAddOnUnlock);
  IncreaseUpgradeLevel(index);
  return Purchase::Done;
}

bool HospitalManager::IsNewEquipmentAffordable() const {
  // Only the first missing item counts, because Check refuses the ones after it until it is owned.
  // When all are owned, the answer is false.
  for (int i = 0; i < std::ssize(upgrades); ++i)
    if (upgrades[i].level == 0) return Check(i) == Purchase::Done;
  return false;
}

void HospitalManager::IncreaseUpgradeLevel(int index) {
  ++upgrades[index].level;
  Save();
}
