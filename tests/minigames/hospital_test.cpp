/*
 * Cures patients in the edition hospital, both as bare fights and through the game's own popups
 * and menus. HospitalGame starts the edition, and HospitalTest adds a platform and helpers that
 * spawn a patient and cure him. HospitalManager holds the current fight, the coins, the prestige
 * and the equipment, while each Patient has his own illness. A won fight leads to a popup, which
 * has to be closed before play goes on. Some tests also restart the game or read the store to see
 * what was saved.
 */
#include "economy/publisher/platform.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/core/random_sequence.h"
#include "minigames/hospital/cure_patient_state.h"
#include "minigames/hospital/hospital_module.h"
#include "minigames/hospital/hospital_tutorial.h"
#include "minigames/hospital/hospital_upgrades_fragment.h"
#include "minigames/hospital/patient.h"
#include "mobs/pets/pettable.h"
#include "mobs/spawning/mobs_manager.h"
#include "options/global_settings.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "player/progress/progress_manager.h"
#include "ports/crafting.h"
#include "screens/play/gameplay_state_connector.h"
#include "tests/minigames/somebody.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
namespace Store = engine::Store;

// Starting the game in a base class makes it run before the members of HospitalTest are
// initialized, which look up managers of the running game.
struct HospitalGame : StoreTest {
  HospitalGame() { Start("hospital"); }
};

/// Starts the edition hospital, with the player on a meadow.
struct HospitalTest : HospitalGame {
  HospitalTest() {
    Do("go 0 63 0");
    Pass(1);
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Put(x, 60, z, 5);
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Player::get()->SetDown({0, 61.3f, 0}, 0);
    Pass(0.5);
  }

  /// Spawns a patient who stays in place, right in front of the player unless `position` says
  /// otherwise.
  Patient& SpawnPatient(const char* kind = "Person", engine::vec3 position = {0, 60.5f, 2}) {
    Mob* mob = MobsManager::get()->Spawn(
        {.kind = MobsContainer::GetMobByName(kind), .position = position});
    // The logic has to be set before the behaviour tree is rebuilt, so that the new tree takes it
    // into account. The kind must be an AnimalMob with a Patient component, because neither
    // pointer is checked.
    dynamic_cast<AnimalMob*>(mob)->logic = AnimalMob::AnimalLogic::STAY_IN_PLACE;
    mob->ReconstructBehaviourTree();
    Pass(0.5);
    return *mob->Owner().Get<Patient>();
  }
  static void SkipTutorial() { Store::Set(HospitalTutorial::TUTORIAL_FINISHED, 1); }
  // Plays up to 4000 steps of 1/60 s, about 67 s, pressing whenever the bar is below the mark. It
  // ends with the popup for the cured patient still open, so callers close it with one of its
  // buttons.
  void Cure(Patient& patient) {
    patient.TryToHeal();
    Pass(0.2);
    ASSERT_TRUE(hospital.fight());
    for (int i = 0; i < 4000 && !hospital.fight()->Won(); ++i)
      hospital.Pass(1 / 60.0f, hospital.fight()->Bar() < hospital.fight()->Mark());
    Pass(0.3);
    ASSERT_TRUE(screens.IsCurrentStateA<States::PatientCuredPopupState>());
  }

  HospitalManager& hospital = *HospitalManager::get();
  StateMachineManager& screens = Manager::Get<StateMachineManager>();
};

TEST_F(HospitalTest, DifficultCuresTakeLongerButCanBeWon) {
  const engine::Random::Sequence fixedSeed(5);
  constexpr int Fights = 60;
  float before = 0;
  for (int difficulty = 1; difficulty <= PatientConfig::HardestDifficulty; ++difficulty) {
    const auto rules = HospitalManager::CureRules(difficulty);
    int won = 0, unwatched = 0;
    float seconds = 0;
    for (int i = 0; i < Fights; ++i) {
      const float took = SimulatedPlayer().SecondsToWin(BarFight(rules), 60);
      // A result above 0 counts as a won fight. The mean time is taken per won fight and must grow
      // with every step of difficulty.
      won += took > 0;
      seconds += took;
      BarFight idle(rules);
      // Plays the same rules without any press. At least 57 of these 60 fights must be lost, while
      // the simulated player has to win at least 48.
      for (int step = 0; step < 100'000 && !idle.IsOver(); ++step) idle.Step(false);
      unwatched += idle.Lost();
    }
    EXPECT_GE(won, 0.8f * Fights) << difficulty;
    EXPECT_GE(unwatched, 0.95f * Fights) << difficulty;
    EXPECT_GT(seconds / float(won), before) << difficulty;
    before = seconds / float(won);
  }
}

TEST_F(HospitalTest, CuredPatientPaysAndFallsIllAgain) {
  Patient& patient = SpawnPatient();
  ASSERT_TRUE(patient.gotDisese()) << "new patients are ill";
  EXPECT_TRUE(hospital.IsIll(patient.Owner()));
  const int worth = patient.patientConfig().goldValue;
  const int experience = Manager::Get<ProgressManager>().experience();
  Do("hold C 0.1");
  Pass(0.3);
  ASSERT_TRUE(screens.IsCurrentStateA<States::CurePatientState>());
  // The command throws when the button can't be pressed. Escape still leads out, and an unfinished
  // cure pays nothing.
  EXPECT_THROW(Do("press returnButton"), std::exception) << "the first lesson hides it";
  Do("hold Escape 0.1");
  Pass(0.3);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(hospital.coins(), 0);

  Cure(patient);
  EXPECT_FALSE(patient.gotDisese());
  EXPECT_EQ(hospital.coins(), worth);
  EXPECT_GT(Manager::Get<ProgressManager>().experience(), experience);
  Do("press double");
  Pass(0.3);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(hospital.coins(), 2 * worth);
  EXPECT_EQ(Store::GetInt("hospital.coins"), 2 * worth);

  // The first illness in the list can be treated with the equipment owned at the start, the last
  // one can't. Other tests choose between them in the same way.
  patient.GetDisese(hospital.patients.front());
  Cure(patient);
  const int coins = hospital.coins();
  EXPECT_THROW(Do("press double"), std::exception) << "the next free gift isn't ready yet";
  Do("press ok");
  Pass(0.3);
  EXPECT_EQ(hospital.coins(), coins);
  for (int i = 0; i < 400 && !patient.gotDisese(); ++i) Pass(1);
  EXPECT_TRUE(patient.gotDisese());
}

TEST_F(HospitalTest, CureFailsWithoutInputOrWithoutTheEquipment) {
  Patient& patient = SpawnPatient();
  Cure(patient);
  Do("press ok");
  Pass(0.3);
  SkipTutorial();
  const int coins = hospital.coins();
  patient.GetDisese(hospital.patients.back());
  patient.TryToHeal();
  Pass(0.3);
  EXPECT_TRUE(States::IsPlaying()) << "this illness needs equipment that the player lacks";

  patient.GetDisese(hospital.patients.front());
  patient.TryToHeal();
  Pass(5);
  EXPECT_TRUE(screens.IsCurrentStateA<States::CurePatientState>()) << "nothing is lost yet";
  // One press starts the fight, but the pause puts it back to waiting, so 5 s without input lose
  // nothing. After the next press nobody helps, and the cure must fail within about 10 s, leaving
  // the patient ill and the coins unchanged.
  Do("hold Space 0.1");
  engine::Loop::Pause(true);  // another window has the focus
  Pass(5);
  engine::Loop::Pause(false);
  Pass(5);
  EXPECT_TRUE(screens.IsCurrentStateA<States::CurePatientState>()) << "the cure waits for a press";
  Do("hold Space 0.1");
  for (int i = 0; i < 100 && !States::IsPlaying(); ++i) Pass(0.1);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_TRUE(patient.gotDisese());
  EXPECT_EQ(hospital.coins(), coins);

  auto canDig = [] {
    return States::GameplayStateConnector::Current()->IsButtonShown(
        GameplayActionButton::DIG_BUTTON);
  };
  // The presses are 0.2 s apart, as from a player who hasn't noticed the end of the cure. Digging
  // must stay off throughout, and come back after a second without a press.
  for (int press = 0; press < 5; ++press) {
    Do("hold MouseLeft 0.1");
    EXPECT_FALSE(canDig()) << "the player still presses the button of the cure";
    Pass(0.2);
  }
  Pass(1);
  EXPECT_TRUE(canDig());
}

TEST_F(HospitalTest, AnArrowPointsToTheNearestCurablePatientUntilThePlayerStandsBeforeHim) {
  // Other mobs might be patients too, and the arrow could point to them.
  for (const Mob* mob : engine::FindAll<Mob>()) engine::Destroy(&mob->Owner());
  Pass(0.1);
  SpawnPatient("Person", {0, 60.5f, -4});
  Patient& other = SpawnPatient();
  SkipTutorial();
  // This patient is nearer, 2 blocks ahead, but can't be cured. The arrow must skip him and point
  // to the one 4 blocks behind.
  other.GetDisese(hospital.patients.back());  // needs equipment that the player lacks
  Pass(0.1);
  const auto& view = States::GameplayStateConnector::Current()->Owner();
  const engine::Object& arrow = *view.Find("nextPatient");
  ASSERT_TRUE(arrow.Active());
  EXPECT_LT(arrow.Get<engine::Area>()->position.y, -200) << "the patient is behind the player";
  Player::get()->SetDown({0, 61.3f, 0}, 180);
  Pass(0.1);
  EXPECT_FALSE(arrow.Active());
}

TEST_F(HospitalTest, CuredAnimalsAreShownInTheWorldAgainAfterTheirPortraitCloses) {
  for (const char* kind : {"Sheep", "Penguin", "Turtle"}) {
    Patient& patient = SpawnPatient(kind);
    // The portrait borrows the figure itself, so this reference is tested again later: the figure
    // must still exist, and be back under its patient at the same place.
    const engine::Ref<engine::Object> figure = patient.Figure();
    ASSERT_TRUE(figure) << kind;
    const engine::vec3 position = figure->LocalPosition();
    patient.GetDisese(hospital.patients.front());
    Cure(patient);
    EXPECT_NE(figure->Parent(), &patient.Owner()) << "the popup's portrait shows the model";
    Do("press ok");
    Pass(0.3);
    EXPECT_FALSE(patient.gotDisese()) << kind;
    ASSERT_TRUE(figure) << kind;
    EXPECT_EQ(figure->Parent(), &patient.Owner()) << kind;
    EXPECT_EQ(figure->LocalPosition(), position) << kind;
    // Leaves the spot in front of the player free for the next kind.
    engine::Destroy(&patient.Owner());
  }
}

TEST_F(HospitalTest, InterruptedCureOfAPatientBehindAHealthyAnimalCanBeContinued) {
  Patient& well = SpawnPatient("Sheep");
  well.HealUp();
  Patient& ill = SpawnPatient("Sheep", {0.5f, 60.5f, 3.5f});
  Do("hold C 0.1");
  Pass(0.3);
  ASSERT_TRUE(screens.IsCurrentStateA<States::CurePatientState>());
  ASSERT_EQ(hospital.patient(), &ill);
  Do("hold Space 0.5");
  const float healed = hospital.fight()->Progress();
  Do("hold Escape 0.1");
  Pass(0.3);
  // Another cure in between replaces the manager's current fight. The progress must therefore be
  // kept for each patient, or the first one would start from the beginning.
  well.GetDisese(hospital.patients.front());
  Cure(well);
  Do("press ok");
  Pass(0.3);
  ill.TryToHeal();
  EXPECT_NEAR(hospital.fight()->Progress(), healed, 1);
}

TEST_F(HospitalTest, CraftingHospitalFurnitureRaisesPrestige) {
  auto& items = PlayerData::get().playerItems;
  constexpr int Bed = 407, Stool = 401, FlowerPot = 420;  // blocks
  // The numbers are running totals: the bed raises prestige to 1, the stool leaves it there, and
  // the flower pot raises it to 2.
  for (const auto& [block, prestige] : {std::pair(Bed, 1), {Stool, 1}, {FlowerPot, 2}}) {
    const int id = CraftingCatalogue::get().GetCraftableIdFromBlock(std::uint16_t(block));
    for (int resource : CraftingCatalogue::get().ResourceIds()) items.AddResource(resource, 10);
    ASSERT_TRUE(items.Craft(id)) << block;
    EXPECT_EQ(hospital.hospitalPrestige(), prestige) << block;
  }
  CloseAndStart();
  EXPECT_EQ(HospitalManager::get()->hospitalPrestige(), 2);
}

TEST_F(HospitalTest, RewardIsDoubledEvenIfTheAdEndsAfterThePopupClosed) {
  // Stands in for the phone: it remembers the request and returns true, but doesn't report the end
  // of the ad. The test does that itself, after the popup has closed, and the reward must then
  // still be doubled without a screen opening again.
  struct : Tolvane::IPlatform {
    std::string asked;
    bool ShowRewardedVideoAd(const std::string& request) override { return asked = request, true; }
  } phone;
  Cure(SpawnPatient());
  const int once = hospital.coins();
  Do("press double");
  Do("press ok");
  Pass(0.5);
  ASSERT_TRUE(States::IsPlaying());
  Tolvane::NativeMsgReceiver::OnRewardedVideoAdSuccess(phone.asked);
  Pass(0.5);
  EXPECT_EQ(hospital.coins(), 2 * once);
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(HospitalTest, CoinsSurviveClosingTheGameDuringACure) {
  hospital.AddCoins(7);
  SpawnPatient().TryToHeal();
  Pass(0.5);
  ASSERT_TRUE(screens.IsCurrentStateA<States::CurePatientState>());
  CloseAndStart();
  Pass(1);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(HospitalManager::get()->coins(), 7);
}

TEST_F(HospitalTest, TutorialSavesItsPhasesAndEndsWithASuperstarPatient) {
  using enum HospitalTutorial::Phase;
  const HospitalTutorial& tutorial = hospital.hospitalTutorial();
  EXPECT_FALSE(tutorial.IsFirstTutorialPhaseCompleted());
  Patient& patient = SpawnPatient();
  Cure(patient);
  Do("press ok");
  EXPECT_EQ(Store::GetInt("hospital.tutorial.cure"), 1);
  Pass(3);
  EXPECT_FALSE(tutorial.IsFirstTutorialPhaseCompleted()) << "the menu's hint is still shown";
  Do("hold I 0.1");
  Pass(0.5);
  EXPECT_EQ(Do("screen"), "States.PauseState");
  EXPECT_TRUE(tutorial.IsFirstTutorialPhaseCompleted());
  // The equipment phase takes three presses and stays due before each of them, so it is saved as
  // done only after the third.
  for (int step = 0; step < 3; ++step) {
    EXPECT_TRUE(tutorial.IsDue(Equipment)) << step;
    Do("press Mask/Button");
    Pass(0.3);
  }
  EXPECT_EQ(Store::GetInt("hospital.tutorial.equipment"), 1);
  Do("hold I 0.1");
  Pass(0.5);
  EXPECT_TRUE(States::IsPlaying()) << "the key that opened the panel closes it";
  EXPECT_FALSE(tutorial.tutorialFinished());

  // Works on a copy, so the hospital's own list of illnesses stays as it is. Curing a superstar is
  // the last step that finishes the tutorial.
  PatientConfig star = hospital.patients.front();
  star.isSuperstar = true;
  patient.GetDisese(star);
  Cure(patient);
  EXPECT_EQ(Store::GetInt("hospital.manager.tutorial.finished"), 1);
}

TEST_F(HospitalTest, AnIgnoredMenuHintStillEndsTheFirstTutorialPhase) {
  Cure(SpawnPatient());
  Do("press ok");
  Pass(3);
  hospital.Owner().Get<GenericTutorial>()->EndTutorial();  // as its time limit does
  Pass(0.1);
  EXPECT_TRUE(hospital.hospitalTutorial().IsFirstTutorialPhaseCompleted());
}

TEST_F(HospitalTest, BuyingWithTooFewCoinsOffersFreeCoinsWithACooldown) {
  States::OpenMenu("HospitalUpgrades");
  Pass(0.5);
  const auto& panel = *engine::FindFirst<HospitalUpgradesFragment>();
  auto buy = [this] { Do("press item1/buy"), Pass(0.5); };
  auto floating = [&] { return panel.coinsAnimator->Owner().GetInChildren<engine::Text>()->text; };
  buy();
  ASSERT_EQ(Do("screen"), "States.WatchXAdsPopUpState");
  engine::FindFirst<States::WatchXAdsPopUpStateConnector>()->unlockButton->Click();
  Pass(0.5);
  EXPECT_EQ(hospital.coins(), 10);
  EXPECT_EQ(floating(), "+10");
  buy();
  EXPECT_EQ(Do("screen"), "States.PauseState") << "the next offer isn't ready yet";
  // The 10 free coins and these 20 make 30, exactly the price, as the floating -30 shows.
  hospital.AddCoins(20);
  buy();
  EXPECT_EQ(floating(), "-30");
  EXPECT_EQ(panel.coinsAnimator->StateName(), "Floating");
}

using OtherEdition = GameTest;
// The alias gives this test a suite name of its own while it uses the plain fixture, which doesn't
// start the edition hospital.
TEST_F(OtherEdition, HospitalCommandsFailInAnEditionWithoutAHospital) {
  for (const char* command : {"cure", "illness"}) EXPECT_THROW(Do(command), std::runtime_error);
}

TEST_F(HospitalTest, IllnessNeverKillsAPatient) {
  Patient& patient = SpawnPatient();
  patient.HealthDrop(100);
  // A drop of 100 stops at 1 hp, and 20 more seconds of illness must not take that last point
  // either.
  EXPECT_EQ(patient.Owner().Get<Health>()->hp(), 1);
  Pass(20);
  EXPECT_FALSE(patient.Owner().Get<Health>()->IsDead());
}

TEST_F(HospitalTest, EquipmentIsBoughtInOrder) {
  using enum HospitalManager::Purchase;
  EXPECT_EQ(hospital.upgrades[0].level, 1);
  EXPECT_EQ(hospital.Buy(1), TooFewCoins);
  hospital.AddCoins(10'000);
  EXPECT_EQ(hospital.Buy(2), PreviousIsMissing);
  // Item 6 is missing too, but the level is reported, so that check has to come before the one for
  // the previous item.
  EXPECT_EQ(hospital.Buy(7), TooLowLevel);
  const int price = hospital.PriceOf(1);
  EXPECT_EQ(hospital.Buy(1), Done);
  EXPECT_EQ(hospital.coins(), 10'000 - price);
  while (Manager::Get<ProgressManager>().level() < 8)
    Manager::Get<ProgressManager>().IncreaseLevel();
  // Items 2 to 7 are bought in ascending order, since each needs the one before it. The 10,000
  // coins must cover them all.
  for (int i = 2; i < 8; ++i) EXPECT_EQ(hospital.Buy(i), Done);
  EXPECT_TRUE(hospital.AllUpgradesUnlocked());
  for (const auto& kind : hospital.patients) EXPECT_TRUE(kind.symptom);
  EXPECT_GT(hospital.PriceOf(0), 0);
}

}  // namespace
