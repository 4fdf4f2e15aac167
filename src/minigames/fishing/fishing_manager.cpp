/*
 * Runs a round of fishing as a state machine: button clicks throw the line or strike, while Pass
 * counts down the wait and advances the fight. A strike fixes the fish, its weight and its points
 * in catch_ before the fight begins, and a win hands that same catch_ to Reward, which adds what
 * was given. Records, rod, upgrades and tutorial flags have no members of their own; they are read
 * from and written to the store at each call. Init must run first, because it loads the table that
 * the choice of fish and the collection counts use.
 */
#include "minigames/fishing/fishing_manager.h"

#include "engine/store/store.h"
#include "framework/config/model_manager.h"
#include "framework/managers/achievements.h"
#include "framework/stats/stats_manager.h"
#include "minigames/fishing/fishing_module.h"
#include "minigames/fishing/fishing_water.h"
#include "player/inventory/player_data.h"
#include "player/progress/progress_counter.h"
#include "ports/quests.h"
#include "vehicles/water/boat.h"

REGISTER_COMPONENT(FishingManager)

using Common::Managers::FishingModule;
using Common::Managers::StatsManager;

namespace {
// Saved progress is found by these keys, so renaming one makes the value stored under the old key
// invisible.
constexpr auto TutorialFinished = "fishing.tutorial.finished",
               PopupFinished = "fishing.tutorial.popup.finished",
               CurrentRod = "fishing.rod.current";

// The weight record of "Trash_1" is stored under "fishing.collection.Trash_1.weight", so a fish
// whose codeName changes loses its records.
std::string KeyOf(const Fish& fish, const char* record) {
  return "fishing.collection." + fish.codeName + "." + record;
}
using UpgradeType = FishingManager::UpgradeType;
std::string KeyOf(UpgradeType upgrade) {
  // Indexed by the enum's value, so the order must match UpgradeType: Hook is 3 and gives
  // "fishing.upgrade.hook".
  constexpr const char* Names[] = {"line", "float", "reel", "hook", "baits"};
  return std::string("fishing.upgrade.") + Names[int(upgrade)];
}

struct Scales {
  int bronze, silver, golden;
};
Scales ScalesOf(const Fish& fish) {
  const auto& rules = Gameplay::ModelManager::Of<FishingModule>();
  switch (fish.rarity) {
    case Fish::Common:
      return {rules.CommonBronzeScaleDrop(), rules.CommonSilverScaleDrop(), 0};
    case Fish::Rare:
      return {rules.RareBronzeScaleDrop(), rules.RareSilverScaleDrop(),
              rules.RareGoldenScaleDrop()};
    case Fish::Epic:
      return {rules.EpicBronzeScaleDrop(), rules.EpicSilverScaleDrop(),
              rules.EpicGoldenScaleDrop()};
    case Fish::Legendary:
      return {rules.LegendaryBronzeScaleDrop(), rules.LegendarySilverScaleDrop(),
              rules.LegendaryGoldenScaleDrop()};
    default:
      // All zeros, so a rarity without a case gives no scales.
      return {};
  }
}

std::optional<QuestType> QuestOf(BoatType boat) {
  switch (boat) {
    case BoatType::Wood:
      return QuestType::CatchXFishesBeingOnBoat;
    case BoatType::Motor:
      return QuestType::CatchXFishesBeingOnMotorboat;
    case BoatType::Yacht:
      return QuestType::CatchXFishesBeingOnYachtBoat;
    case BoatType::Fishing:
      return QuestType::CatchXFishesBeingOnFishingBoat;
    case BoatType::Tourist:
      return QuestType::CatchXFishesBeingOnTouristBoat;
    default:
      return std::nullopt;
  }
}
}  // namespace

void FishingManager::Init() {
  table_ = FishTable::Load();
  // In saves of older versions, a rod or an upgrade can be in the inventory without being in use.
  const PlayerItems& items = PlayerData::get().playerItems;
  // Relies on the recipe ids running without gaps from SilverRod (0) to Baits (6). Repeating this
  // at each Init does no harm to the stored rod, since Equip never lowers it.
  for (int craftable = SilverRod; craftable <= Baits; ++craftable)
    if (items.GetCraftableCount(craftable) > 0) Equip(craftable);
}

// Throwing and fighting

void FishingManager::FishingButtonClicked() {
  if (status_ == IDLE || status_ == SUCCESS)
    ThrowRod();
  else if (fishOnHook())
    StartFighting();
}

void FishingManager::Pass(float seconds, bool held) {
  // The time may run far below zero: a fish that has bitten stays on the hook until the player
  // strikes or stops fishing.
  if (status_ == WAIT) waitingTimeLeft_ -= seconds;
  // fight_ holds a value exactly while the status is FIGHT, so it must not be used before this
  // check.
  if (status_ != FIGHT) return;
  fight_->Pass(seconds, held);
  // The else is needed: FishCatched empties fight_, so Lost can't be asked after a win.
  if (fight_->Won())
    FishCatched();
  else if (fight_->Lost())
    FishBreaks();
}

void FishingManager::ThrowRod() {
  status_ = WAIT;
  catch_ = {};
  waitingTimeLeft_ = FishingRules::WaitingTime(upgrades());
}

void FishingManager::StartFighting() {
  // catch_ keeps a pointer to this fish, so nextFish and ChooseFish must give one that outlives
  // the catch, such as an entry of the table. The exchange clears nextFish, so it applies to one
  // strike only.
  const Fish& fish = nextFish ? *std::exchange(nextFish, nullptr) : ChooseFish();
  const int weight = FishingRules::Weight(fish, upgrades());
  catch_ = {};
  catch_.fish = &fish;
  catch_.weight = weight;
  catch_.points = FishingRules::Points(fish, weight);
  auto rules = FishingRules::Fight(fish, rod(), upgrades());
  constexpr float TutorialBarScale = 1.3f;
  // A bar of 100 becomes 130 during the tutorial.
  if (!isTutorialFinished()) rules.bar *= TutorialBarScale;
  rules.canBeLost = CanBreakFree();
  fight_.emplace(rules);
  status_ = FIGHT;
}

const Fish& FishingManager::ChooseFish() const {
  // Until the first fish has a weight record it is chosen whatever the water. If the table lacks
  // it, the draw is random from the start.
  const Fish* first = table_->Find(FirstFish);
  return first && !IsCatched(*first) ? *first : table_->GetRandomFish(water, upgrades());
}

void FishingManager::FishCatched() {
  status_ = SUCCESS;
  fight_.reset();
  // Works on catch_ itself, so the flags and rewards it sets can be read through fishConfigOnHook.
  Reward(catch_);
  // Now the catch and its rewards aren't lost if the game is killed.
  engine::Store::WriteSoon();
  auto& stats = Get<StatsManager>();
  stats.MinigameFinished(StatsManager::MinigameType::FISH, true);
  stats.FishingSuccess();
  if (auto* counter = ProgressCounter::get()) counter->Increment(Countables::MINIGAMES_PLAYED);
}

// Leaves catch_ filled, because fishBreaks recognises an escape by a fish that is still set while
// the status is IDLE. FishXTimes counts lost fights as well as won ones.
void FishingManager::FishBreaks() {
  status_ = IDLE;
  fight_.reset();
  Quests::get().IncreaseQuestOfType(QuestType::FishXTimes, 1);
  auto& stats = Get<StatsManager>();
  stats.MinigameFinished(StatsManager::MinigameType::FISH, false);
  stats.FishingFailure();
}

// Unlike FishBreaks, this clears catch_ too, so the end of fishing isn't taken for an escape.
void FishingManager::EndFishing() {
  status_ = IDLE;
  fight_.reset();
  catch_ = {};
}

// Rewards

void FishingManager::Reward(Catch& caught) {
  const Fish& fish = *caught.fish;
  // Read before the new record is stored, or no catch would count as new. With a best of 0 the
  // catch is new but no record; with a best of 500, a catch of 620 is a record and one of 500 is
  // neither.
  const int best = CatchedWeight(fish);
  caught.isNew = best == 0;
  caught.isRecord = best > 0 && caught.weight > best;
  if (caught.weight > best) engine::Store::Set(KeyOf(fish, "weight"), caught.weight);
  // Kept apart from the weight record, so the best points and the best weight of a fish may come
  // from different catches.
  if (caught.points > CatchedPoints(fish)) engine::Store::Set(KeyOf(fish, "points"), caught.points);
  GiveResources(caught);
  // Quests and achievements read the collection back from the store, so the records must be
  // written before this.
  UpdateQuests(caught);
  CheckAchievementsStatus(caught);
}

void FishingManager::GiveResources(Catch& caught) const {
  constexpr float ExtraScaleChance = 0.3f;
  const Fish& fish = *caught.fish;
  // Each reward passes through here, which keeps the inventory, the quests and the list in
  // caught.given in step. Counts of 0 are skipped and don't appear in the list.
  auto give = [&](int resource, int count) {
    if (count <= 0) return;
    PlayerData::get().playerItems.AddResource(resource, count);
    Quests::get().OnResourcePickedUp(resource, count);
    caught.given.emplace_back(resource, count);
  };
  if (fish.IsTrash()) {
    // A tin can gives iron, and rarely a diamond. Any other trash gives wood.
    constexpr float DiamondChance = 0.05f;
    constexpr int Iron = 1;
    if (fish.codeName == "Trash_1")
      return give(engine::Random::Value() < DiamondChance ? DIAMOND : Iron, 1);
    return give(WOOD, 1);
  }
  auto [bronze, silver, golden] = ScalesOf(fish);
  // A draw of 0.25 keeps the extra scale and one of 0.7 drops it. Epic and legendary fish skip
  // both draws and get their full numbers.
  if (fish.rarity == Fish::Common && engine::Random::Value() > ExtraScaleChance) silver = 0;
  if (fish.rarity == Fish::Rare && engine::Random::Value() > ExtraScaleChance) golden = 0;
  give(BRONZE_SCALE, bronze);
  give(SILVER_SCALE, silver);
  give(GOLDEN_SCALE, golden);
}

// One catch can advance several quests: a rare fish caught from a motorboat counts for
// CatchRareFish, FishXTimes and CatchXFishesBeingOnMotorboat.
void FishingManager::UpdateQuests(const Catch& caught) const {
  Quests& quests = Quests::get();
  auto count = [&](QuestType type) { quests.IncreaseQuestOfType(type, 1); };
  const Fish& fish = *caught.fish;
  if (fish.rarity == Fish::Rare) count(QuestType::CatchRareFish);
  if (fish.rarity == Fish::Epic) count(QuestType::CatchEpicFish);
  if (fish.rarity == Fish::Legendary) count(QuestType::CatchLegendaryFish);
  if (fish.codeName == "LegendaryFish_1") count(QuestType::CatchStingrayFish);
  if (fish.codeName == "LegendaryFish_2") count(QuestType::CatchOctopusFish);
  if (fish.codeName == "LegendaryFish_3") count(QuestType::CatchMarlinFish);
  // Set rather than increased, because the value is already the total of the collection.
  quests.SetQuestOfType(QuestType::XCollectionPoints, GetCollectionPoints());
  count(QuestType::FishXTimes);
  if (const Boat* boat = FishingWater::PlayersBoat())
    if (const auto quest = QuestOf(boat->boatData.boatType)) count(*quest);
}

// Tests the conditions afresh after each catch, so an achievement is reported again for as long as
// its condition holds.
void FishingManager::CheckAchievementsStatus(const Catch& caught) const {
  auto report = [](const char* id, bool reached) {
    if (reached) AchievementReporter::Report(id, 100);
  };
  auto caughtAll = [this](int rarity) {
    const Count count = CountFishes(rarity);
    return count.caught == count.all;
  };
  auto caughtAny = [this](int rarity) { return CountFishes(rarity).caught > 0; };
  const int points = GetCollectionPoints();
  report("points1000", points >= 1000);
  report("points1500", points >= 1500);
  report("points2000", points >= 2000);
  report("catchedAllRareFishes", caughtAll(Fish::Rare));
  report("catchedAllEpicFishes", caughtAll(Fish::Epic));
  // A rarity of 0 counts the whole table, so this needs the trash as well.
  report("catchedAllFishes", caughtAll(0));
  report("catchedLightestFish", caught.weight >= 100 && caught.weight <= 130);
  report("catchedHeaviestFish", caught.weight >= 7900);
  report("catchedCanBoot", caughtAll(Fish::Trash));
  report("catchedRareFish", caughtAny(Fish::Rare));
  report("catchedEpicFish", caughtAny(Fish::Epic));
  report("catchedLegendaryFish", caughtAny(Fish::Legendary));
}

// Rods and upgrades

FishingRodQuality FishingManager::rod() const {
  // The store holds 1 to 3, one more than the rodId of SetRodConfig. A missing value means the
  // first rod, and one out of range is clamped, so 7 is read as 3.
  return FishingRodQuality(std::clamp(engine::Store::GetInt(CurrentRod, 1), 1, RodCount));
}

void FishingManager::SetRodConfig(int rodId) { engine::Store::Set(CurrentRod, rodId + 1); }

FishingUpgrades FishingManager::upgrades() const {
  auto owned = [](UpgradeType upgrade) { return engine::Store::GetInt(KeyOf(upgrade)) == 1; };
  return {.line = owned(UpgradeType::Line),
          .floats = owned(UpgradeType::Float),
          .reel = owned(UpgradeType::Reel),
          .hook = owned(UpgradeType::Hook),
          .baits = owned(UpgradeType::Baits)};
}

void FishingManager::Equip(int craftable) {
  if (craftable >= Line && craftable <= Baits)
    engine::Store::Set(KeyOf(UpgradeType(craftable - Line)), 1);
  else if (craftable == SilverRod || craftable == GoldenRod)
    SetRodConfig(std::max(int(FishingManager::rod()) - 1, craftable == SilverRod ? 1 : 2));
}

void FishingManager::EnableUpgrade(UpgradeType upgrade) {
  Equip(Line + int(upgrade));
  Get<StatsManager>().BoughtUpgrade();
  // Must follow Equip, because it reads the upgrades back from the store.
  CheckUpgradeablesStatus();
}

void FishingManager::CheckUpgradeablesStatus() const {
  const FishingUpgrades all = upgrades();
  if (all.line && all.floats && all.reel && all.hook && all.baits)
    AchievementReporter::Report("unlockedAllUpgrades", 100);
}

// Upgrades return early because EnableUpgrade already reports the purchase; rods report it below.
// Init calls Equip directly, so restoring old items touches neither statistics nor quests.
void FishingManager::OnItemCrafted(int craftable) {
  if (craftable >= Line && craftable <= Baits) return EnableUpgrade(UpgradeType(craftable - Line));
  if (craftable != SilverRod && craftable != GoldenRod) return;
  Equip(craftable);
  Get<StatsManager>().BoughtUpgrade();
  if (craftable == SilverRod) Quests::get().IncreaseQuestOfType(QuestType::UnlockSilverRod, 1);
}

// The collection

int FishingManager::CatchedWeight(const Fish& fish) const {
  return engine::Store::GetInt(KeyOf(fish, "weight"));
}
int FishingManager::CatchedPoints(const Fish& fish) const {
  return engine::Store::GetInt(KeyOf(fish, "points"));
}

FishingManager::Count FishingManager::CountFishes(int rarity) const {
  Count count;
  for (const Fish& fish : table_->fish)
    if (rarity == 0 || fish.rarity == rarity) {
      ++count.all;
      count.caught += IsCatched(fish);
    }
  return count;
}

// Adds only the best points of each kind: catching one fish for 40 and later for 55 points makes
// 55, not 95.
int FishingManager::GetCollectionPoints() const {
  int sum = 0;
  for (const Fish& fish : table_->fish) sum += CatchedPoints(fish);
  return sum;
}

// The tutorial

bool FishingManager::isTutorialFinished() const {
  return engine::Store::GetInt(TutorialFinished) > 0;
}
void FishingManager::FinishTutorial() { engine::Store::Set(TutorialFinished, 1); }
bool FishingManager::isTutorialPopupFinished() const {
  return engine::Store::GetInt(PopupFinished) > 0;
}
void FishingManager::FinishTutorialPopup() { engine::Store::Set(PopupFinished, 1); }
