/*
 * Plays fishing at a pond built beside the player, and checks the fights, rewards, tutorial,
 * screens and saved data. Many tests drive FishingManager directly with Pass and
 * FishingButtonClicked; others go through keys and buttons, so that the screen, the camera and the
 * player take part. The status goes from IDLE through a bite and FIGHT to SUCCESS, and another
 * catch needs a click to leave SUCCESS first. The last tests use the simplified edition, a second
 * process that is killed after a catch, and the lakes found in the world.
 */
#include <filesystem>
#include <set>

#include "crafting/panels/crafting_craft_fragment.h"
#include "engine/core/random_sequence.h"
#include "engine/input/devices.h"
#include "framework/managers/achievements.h"
#include "guides/tutorial_states.h"
#include "minigames/fishing/collections_fragment.h"
#include "minigames/fishing/fishing_state.h"
#include "minigames/fishing/fishing_water.h"
#include "minigames/fishing/lake_navigator.h"
#include "options/global_settings.h"
#include "player/inventory/player_data.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "player/progress/achievements.h"
#include "ports/crafting.h"
#include "ports/survival.h"
#include "sky/sun_controller.h"
#include "tests/engine/victim.h"
#include "tests/minigames/somebody.h"
#include "tests/worlds/play.h"
#include "vehicles/water/boat.h"

namespace {
using namespace Play;
using Rod = FishingRodQuality;
using engine::vec3;
namespace Store = engine::Store;

constexpr int Ground = 5;

/// The player stands on a meadow, and looks at a pond.
struct FishingTest : GameTest {
  FishingTest() { GoToTheWater(); }

  // Builds 13 by 16 blocks at height 60, ground up to z = 1 and water from z = 2, with ground
  // below it all. The player then stands at z = 0 with angle 0, facing the water, and walks rather
  // than flies, because the fishing button is offered on foot only. It is static so that tests of
  // the simplified edition can use it too.
  static void GoToTheWater() {
    const int water = Dunmarl::Engine::usefulIDs.waterBlockID;
    Do("go 0 63 0");
    Play::Pass(1);
    for (int x = -6; x <= 6; ++x)
      for (int z = -3; z <= 12; ++z) Put(x, 60, z, z < 2 ? Ground : water), Put(x, 59, z, Ground);
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Player::get()->SetDown({0, 61.3f, 0}, 0);
    Play::Pass(1);
  }
  // Widens the pond to 29 by 33 blocks and puts the player over the water at z = 6, so that the
  // boat appears there and not on the meadow. The 3 s let it come to rest.
  static void BoardABoat() {
    const int water = Dunmarl::Engine::usefulIDs.waterBlockID;
    for (int x = -14; x <= 14; ++x)
      for (int z = 2; z <= 34; ++z) Put(x, 60, z, water), Put(x, 59, z, Ground);
    Player::get()->SetDown({0, 61.3f, 6}, 0);
    Do("drive vehicles/FishingBoat/FishingBoat");
    Play::Pass(3);
  }
  static void BeginToFish() {
    Do("hold T 0.1");
    Play::Pass(0.3);
  }
  /// Fishes until a fish is caught, keeping the bar on the fish.
  void Catch() {
    // Moves just the manager on, by at most 4000 steps of 1/60 s, about 67 s. The screen and the
    // world stand still meanwhile, so callers that look at the screen let time pass afterwards.
    for (int i = 0; i < 4000 && game.status() != FishingManager::SUCCESS; ++i) {
      const BarFight* fight = game.fight();
      // One click casts the line when idle, another one hooks the fish that bites. The fight is
      // null until then, and the new one is steered from the next step on.
      if (game.fishOnHook() || game.status() == FishingManager::IDLE) game.FishingButtonClicked();
      game.Pass(1 / 60.0f, fight && fight->Bar() < fight->Mark());
    }
    ASSERT_EQ(game.status(), FishingManager::SUCCESS);
  }
  const Fish& Find(const char* name) { return *game.fishes().Find(name); }

  FishingManager& game = Manager::Get<FishingManager>();
  StateMachineManager& screens = Manager::Get<StateMachineManager>();
  PlayerItems& items = PlayerData::get().playerItems;
};

TEST_F(FishingTest, EpicAndLegendaryFishNeedABetterRod) {
  struct Row {
    int rarity;
    Rod rod;
    float least, most;  // the expected fraction of won fights
  };
  constexpr int Fights = 40;
  for (const auto& [rarity, rod, least, most] :
       {Row{Fish::Common, Rod::Normal, 0.95f, 1}, Row{Fish::Epic, Rod::Normal, 0, 0.05f},
        Row{Fish::Epic, Rod::Silver, 0.9f, 1}, Row{Fish::Legendary, Rod::Normal, 0, 0.05f},
        Row{Fish::Legendary, Rod::Golden, 0.9f, 1}}) {
    std::vector<float> won;
    for (const int framesASecond : {30, 60, 144}) {
      // Seeded anew for every frame rate, so that each starts from the same random numbers.
      const engine::Random::Sequence fixedSeed(7);
      int wins = 0, fights = 0;
      for (const Fish& fish : game.fishes().fish)
        for (int i = 0; fish.rarity == rarity && i < Fights; ++i, ++fights)
          wins +=
              SimulatedPlayer().Wins(BarFight(FishingRules::Fight(fish, rod, {})), framesASecond);
      won.push_back(float(wins) / float(fights));
      EXPECT_GE(won.back(), least) << rarity << " with rod " << int(rod);
      EXPECT_LE(won.back(), most) << rarity << " with rod " << int(rod);
    }
    // The share of won fights may differ by at most 3 percentage points between 30, 60 and 144
    // frames a second, so a fight must not depend on the frame rate.
    EXPECT_LE(std::ranges::max(won) - std::ranges::min(won), 0.03f) << "rarity " << rarity;
  }
}

TEST_F(FishingTest, ASlowPlayerLandsARareFishWithTheWoodenRodWithinAMinute) {
  constexpr int Fights = 40, FramesASecond = 60;
  const engine::Random::Sequence fixedSeed(7);
  const SimulatedPlayer child{.reaction = 0.5f};
  float seconds = 0;
  int fights = 0;
  for (const Fish& fish : game.fishes().fish)
    for (int i = 0; fish.rarity == Fish::Rare && i < Fights; ++i, ++fights)
      seconds +=
          child.SecondsToWin(BarFight(FishingRules::Fight(fish, Rod::Normal, {})), FramesASecond);
  EXPECT_LT(seconds / float(fights), 45);
}

TEST_F(FishingTest, EveryFishCanBiteAndBaitsFavourRareFish) {
  const engine::Random::Sequence fixedSeed(3);
  std::set<std::string> seen;
  auto count = [&](const FishingUpgrades& upgrades) {
    std::map<int, int> rarities;
    // The index runs through all waters in turn, so each gets its share of the 6000 draws, and
    // every fish drawn must list the water it was drawn for.
    for (int i = 0; i < 6000; ++i) {
      const Fish& fish = game.fishes().GetRandomFish(i % FishTable::Waters, upgrades);
      EXPECT_TRUE(std::ranges::count(fish.waters, i % FishTable::Waters)) << fish.name;
      seen.insert(fish.codeName);
      ++rarities[fish.rarity];
    }
    return rarities;
  };
  auto usual = count({}), baited = count({.baits = true});
  // Counts the kinds seen in both samples together, 12,000 draws, with and without baits.
  EXPECT_EQ(seen.size(), 29u);
  EXPECT_GT(usual[Fish::Common], usual[Fish::Rare]);
  EXPECT_GT(usual[Fish::Epic], usual[Fish::Legendary]);
  EXPECT_GT(baited[Fish::Legendary], usual[Fish::Legendary]);
  EXPECT_LT(baited[Fish::Trash], usual[Fish::Trash]);
  for (const Fish& fish : game.fishes().fish) {
    EXPECT_TRUE(fish.Model()) << fish.name;
    EXPECT_TRUE(fish.Icon()) << fish.name;
  }
}

TEST_F(FishingTest, ACatchIsStoredAndRewardedOnce) {
  Catch();
  // This reference follows the manager, so in the loop below it describes the newest catch. That
  // is why the first weight is copied before the loop.
  const auto& caught = game.fishConfigOnHook();
  EXPECT_EQ(caught.fish->name, "Carp") << "the first catch is always a carp";
  EXPECT_TRUE(caught.isNew);
  EXPECT_EQ(items.GetResourcesCount(FishingManager::BRONZE_SCALE), 3);
  EXPECT_EQ(game.CountFishes().caught, 1);
  EXPECT_EQ(game.CatchedWeight(*caught.fish), caught.weight);
  // Five more seconds with the button held, after the catch is over, must not bring the reward a
  // second time.
  game.Pass(5, true);
  EXPECT_EQ(items.GetResourcesCount(FishingManager::BRONZE_SCALE), 3);

  const int best = caught.weight;
  for (int i = 0; i < 8; ++i) {
    // The click has to come before Catch, which would otherwise return at once because the status
    // is still SUCCESS. The fish is chosen before the click, so that it is ready for the next
    // cast.
    game.nextFish = &Find("Carp");
    game.FishingButtonClicked();
    Catch();
    EXPECT_FALSE(caught.isNew);
  }
  // The collection keeps the heaviest carp and not the latest, so a lighter one must not lower the
  // record.
  EXPECT_GE(game.CatchedWeight(Find("Carp")), best);
  EXPECT_EQ(game.CountFishes().caught, 1);
}

TEST_F(FishingTest, CraftedRodsAndUpgradesTakeEffectAtOnce) {
  EXPECT_EQ(game.rod(), Rod::Normal);
  game.OnItemCrafted(FishingManager::SilverRod);
  EXPECT_EQ(game.rod(), Rod::Silver);
  game.OnItemCrafted(FishingManager::GoldenRod);
  EXPECT_EQ(game.rod(), Rod::Golden);
  const Fish& carp = Find("Carp");
  const auto plain = FishingRules::Fight(carp, Rod::Golden, game.upgrades());
  game.OnItemCrafted(FishingManager::Hook);
  game.OnItemCrafted(FishingManager::Reel);
  const auto better = FishingRules::Fight(carp, Rod::Golden, game.upgrades());
  EXPECT_GT(better.bar, plain.bar);
  EXPECT_GT(better.gain, plain.gain);
  EXPECT_EQ(Store::GetInt("fishing.rod.current"), 3);
  EXPECT_EQ(Store::GetInt("fishing.upgrade.hook"), 1);
  EXPECT_EQ(Store::GetInt("fishing.upgrade.baits"), 0);
}

TEST_F(FishingTest, CraftingASilverRodKeepsTheGoldenRodSelected) {
  game.OnItemCrafted(FishingManager::GoldenRod);
  game.OnItemCrafted(FishingManager::SilverRod);
  EXPECT_EQ(game.rod(), Rod::Golden);
}

TEST_F(FishingTest, OldSavesGetTheBestRodAndTheUpgradesInTheInventory) {
  constexpr int None = 0;
  for (const int storedRod : {None, 2}) {  // 2: silver
    items.AddCraftable(FishingManager::GoldenRod, 1);
    items.AddCraftable(FishingManager::Hook, 1);
    // Covers a save without any stored rod and one that stores a lower rod than the inventory
    // holds. Init must choose the golden rod in both cases, and must take the hook from the
    // inventory, because its key is deleted.
    storedRod == None ? Store::Delete("fishing.rod.current")
                      : Store::Set("fishing.rod.current", storedRod);
    Store::Delete("fishing.upgrade.hook");
    game.Init();
    EXPECT_EQ(game.rod(), Rod::Golden) << "stored: " << storedRod;
    EXPECT_TRUE(game.upgrades().hook);
    EXPECT_FALSE(game.upgrades().line);
  }
}

TEST_F(FishingTest, FishingUpgradeButtonGivesItsUpgrade) {
  const auto view = engine::Template::FromText(
      R"(<object name="baits"> <Button/> <FishingUpgrade upgrade="Baits"/> </object>)", "baits");
  engine::Instantiate(*view).Get<engine::Button>()->Click();
  EXPECT_TRUE(game.upgrades().baits);
  EXPECT_FALSE(game.upgrades().line);
}

TEST_F(FishingTest, TutorialPraisesThePlayerOnlyWhileHisBarIsOnTheFish) {
  static Fish calm = Find("Carp");  // static, because the game keeps a pointer to it
  calm.leap = 0;                    // it stays in the middle of the track, where the bar leaves it
  game.nextFish = &calm;
  BeginToFish();
  Pass(5);
  // After the bite, the three presses pull the line, go on from the tutorial's text and start the
  // fight, as the test of the button label shows.
  for (int press = 0; press < 3; ++press) Do("hold Space 0.1"), Pass(0.1);
  const auto& view = *engine::FindFirst<States::FishingStateConnector>();
  std::set<bool> seen;
  // The bar crosses the whole track, up and then down.
  engine::Devices::Press(engine::Key::Space);
  // Space is held for 50 steps of 0.05 s, 2.5 s, while the bar rises, and released for up to 2.5 s
  // while it falls.
  for (int i = 0; i < 100 && game.fight(); ++i, Pass(0.05)) {
    if (i == 50) engine::Devices::Release(engine::Key::Space);
    // Read with no time passing before the text is compared, so both belong to the same moment.
    const bool onFish = game.fight()->IsOnMark();
    seen.insert(onFish);
    ASSERT_EQ(view.tutorialText->translationKey,
              onFish ? "fishing.tutorial.popup.5" : "fishing.tutorial.popup.4");
  }
  // Both cases have to occur; otherwise just one of the two messages would have been tested.
  EXPECT_EQ(seen.size(), 2u);

  Do("reel");
  Do("press returnButton");
  Pass(1.5);
  const auto* popup = engine::FindFirst<States::AfterTutorialPopUpStateConnector>();
  ASSERT_TRUE(popup);
  EXPECT_EQ(popup->Owner().Find("words")->Get<TranslateText>()->translationKey,
            "fishing.tutorial.popup.8");
}

TEST_F(FishingTest, TutorialButtonLabelTellsWhatThePressDoes) {
  BeginToFish();
  Pass(5);
  const auto& button = *engine::FindFirst<States::FishingStateConnector>()->fishingButtonText;
  for (const char* label :
       {"fishing.status.pull", "fishing.tutorial.next", "fishing.status.fight"}) {
    // The label is read before the press it describes, so each round checks one step and then
    // moves on to the next.
    EXPECT_EQ(button.translationKey, label);
    Do("hold Space 0.1");
    Pass(0.1);
  }
}

TEST_F(FishingTest, TheRodButtonOpensTheRecipeOfTheNextRod) {
  for (const auto next : {FishingManager::SilverRod, FishingManager::GoldenRod}) {
    States::OpenMenu("Collections");
    Pass(0.5);
    Do("press rods");
    Pass(0.5);
    const auto* recipe = engine::FindFirst<CraftingCraftFragment>();
    ASSERT_TRUE(recipe);
    EXPECT_EQ(recipe->title->text, CraftingCatalogue::get().GetCraftable(next)->Title());
    States::ReturnToPlay();
    Pass(0.5);
    // Crafting the silver rod makes the golden one the next, which the second round expects behind
    // the same button.
    game.OnItemCrafted(next);
  }
}

TEST_F(FishingTest, PressingTheNewFishNoticeOpensTheCollection) {
  game.FinishTutorial();
  BeginToFish();
  const auto& notice = *engine::FindFirst<States::FishingStateConnector>()->notification;
  EXPECT_FALSE(notice.showing());
  Catch();
  Pass(1);
  ASSERT_TRUE(notice.showing());
  EXPECT_EQ(notice.image->sprite, Find("Carp").Icon());
  Do("press notice/box");
  Pass(0.5);
  EXPECT_TRUE(engine::FindFirst<CollectionsFragment>());
  // One Escape leads from the collection straight back to play and not to the fishing screen below
  // it, so the fishing controller must be gone as well.
  Do("hold Escape 0.1");
  Pass(0.5);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_FALSE(engine::FindFirst<PlayerFishingController>());
}

TEST_F(FishingTest, AchievementIsReportedOnceAndSaved) {
  int reports = 0;
  Manager::Get<Gameplay::AchievementsManager>().reached.Add(
      [&](const std::string& id) { reports += id == "catchedCanBoot"; });
  auto isReached = [] {
    const auto all = Achievement::All();
    return std::ranges::find(all, "catchedCanBoot", &Achievement::id)->IsReached();
  };
  // Each kind comes twice, so that repeated catches are covered too. The check before each catch
  // demands that the achievement counts as reached exactly when it has been reported, and the
  // report must come once in all four catches.
  for (const char* trash : {"Trash_1", "Trash_1", "Trash_2", "Trash_2"}) {
    EXPECT_EQ(isReached(), reports > 0);
    game.nextFish = &Find(trash);
    game.FishingButtonClicked();
    Catch();
  }
  EXPECT_EQ(reports, 1);
  CloseAndStart();
  EXPECT_TRUE(isReached());
}

TEST_F(FishingTest, LeavingTheFishingScreenRestoresPositionAndCamera) {
  const Player& player = *Player::get();
  const engine::Object& camera =
      player.Owner().GetInChildren<engine::Camera>(engine::Search::All)->Owner();
  auto cameraDistance = [&] { return glm::distance(camera.Position(), player.Eyes().Position()); };
  game.FinishTutorial();
  // The tutorial ends with a popup after the player leaves the fishing screen. It is marked as
  // done too, so that leaving leads straight back to play.
  game.FinishTutorialPopup();
  Pass(1);
  const engine::vec3 before = player.Feet();
  const float initialDistance = cameraDistance();
  ASSERT_GT(initialDistance, 1) << "the camera is behind the player";

  // The moments at which the player leaves: at once, during a bite, in the middle of a fight, and
  // after a catch. Each must restore the same position and camera, although the manager is in a
  // different state.
  const std::function<void()> moments[] = {
      [] {},
      [this] { Pass(5); },  // a fish bites
      [this] {
        Pass(5);
        game.FishingButtonClicked();
        Pass(0.5);
        ASSERT_TRUE(game.fight());
      },
      [this] {
        Catch();
        Pass(1.5);
      },
  };
  for (const auto& moment : moments) {
    BeginToFish();
    ASSERT_TRUE(screens.IsCurrentStateA<States::FishingState>());
    EXPECT_TRUE(engine::FindFirst<PlayerFishingController>());
    moment();
    // While fishing, the camera is at the player's eyes, whereas it was more than 1 away from them
    // before.
    EXPECT_LT(cameraDistance(), 0.3f);
    Do("press returnButton");
    Pass(2);
    EXPECT_TRUE(States::IsPlaying());
    EXPECT_EQ(game.status(), FishingManager::IDLE);
    EXPECT_FALSE(engine::FindFirst<PlayerFishingController>());
    EXPECT_FALSE(player.Movement().movementBlock);
    EXPECT_LT(glm::distance(player.Feet(), before), 0.1f);
    EXPECT_NEAR(cameraDistance(), initialDistance, 0.3f);
  }
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

TEST_F(FishingTest, ClosingTheGameDuringAFightRestoresThePlayer) {
  game.FinishTutorial();
  const engine::vec3 before = Player::get()->Feet();
  BeginToFish();
  Pass(5);
  game.FishingButtonClicked();
  Pass(0.5);
  ASSERT_TRUE(game.fight());
  CloseAndStart();
  Pass(1);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_LT(glm::distance(Player::get()->Feet(), before), 1);
  EXPECT_FALSE(Player::get()->Movement().movementBlock);
  EXPECT_FALSE(engine::FindFirst<PlayerFishingController>());
}

TEST_F(FishingTest, FishingInABoatHidesTheArmsThatHoldTheWheel) {
  game.FinishTutorial();
  game.FinishTutorialPopup();
  BoardABoat();
  const engine::Object& arm = *Player::get()->Carrier()->Parent()->Find("leftHand");
  BeginToFish();
  Pass(2);
  ASSERT_TRUE(screens.IsCurrentStateA<States::FishingState>());
  EXPECT_FALSE(arm.Active());
  Do("press returnButton");
  Pass(0.5);
  Do("hold V 0.1");
  Pass(2);
  EXPECT_TRUE(arm.Active());
}

TEST_F(FishingTest, FloatIsCastToTheBoatsSideOnlyIfTheBoatsSettingsSaySo) {
  game.FinishTutorial();
  game.FinishTutorialPopup();
  BoardABoat();
  Boat& boat = *FishingWater::PlayersBoat();
  for (const bool overTheSide : {false, true}) {
    boat.boatData.rotateWhenFishing = overTheSide;
    BeginToFish();
    Pass(2);
    const auto* angler = engine::FindFirst<PlayerFishingController>();
    ASSERT_TRUE(angler) << overTheSide;
    // Splits the cast, seen from the boat, into a part along its side and a part ahead. The side
    // part is absolute, as either side will do, and must be the larger one exactly when the
    // setting is on.
    const engine::vec3 cast = angler->floating->Position() - boat.Owner().Position();
    const float sideways = std::abs(glm::dot(cast, boat.Owner().Right()));
    EXPECT_EQ(sideways > glm::dot(cast, boat.Owner().Forward()), overTheSide);
    Do("press returnButton");
    Pass(1);
  }
}

TEST_F(FishingTest, FishingButtonIsShownOnlyOnFootAndFacingWater) {
  auto offered = [] { return Do("object fishingButton"); };
  // Taken while the player walks and faces the water, this answer serves as the pattern for the
  // later ones, so the test doesn't depend on its wording.
  const std::string yes = offered();
  Player::get()->SetDown({0, 61.3f, 0}, 180);
  Pass(1);
  EXPECT_NE(offered(), yes) << "the player looks at the meadow";
  Player::get()->SetDown({0, 61.3f, 0}, 0);
  Pass(1);
  EXPECT_EQ(offered(), yes);
  GlobalSettings::SetMode(GlobalSettings::MovingMode::FLYING);
  Pass(1);
  EXPECT_NE(offered(), yes);
}

TEST_F(FishingTest, AHoleInTheIceIsEnoughWaterToFish) {
  constexpr int Ice = 1555;
  for (int x = -6; x <= 6; ++x)
    for (int z = 2; z <= 12; ++z) Put(x, 61, z, Ice);
  // The search starts from the position of the player's object and not from his feet, so `body`
  // holds the offset between the two.
  const vec3 feet{0, 62.5f, 3}, body = Player::get()->Owner().Position() - Player::get()->Feet();
  EXPECT_FALSE(FishingWater::Ahead(feet + body, engine::Forward));
  // Opens one block of the ice, 3 blocks ahead and 1 to the side of the player's line at x = 0.
  // The float has to go into that hole, at (1, 6), and not straight ahead.
  Put(1, 61, 6, 0);
  const auto water = FishingWater::Ahead(feet + body, engine::Forward);
  ASSERT_TRUE(water);
  const vec3 position = FishingWater::PlaceForFloat(*water, engine::Forward);
  EXPECT_NEAR(position.x, 1, 0.1f);
  EXPECT_NEAR(position.z, 6, 0.1f);
}

/// Tests of the simplified fishing in the edition monster-nights.
struct SimpleFishing : StoreTest {};
TEST_F(SimpleFishing, NoFishEscapesAndNothingIsCollected) {
  Start("monster-nights");
  auto& game = Manager::Get<FishingManager>();
  game.FishingButtonClicked();
  game.Pass(5, false);
  game.FishingButtonClicked();
  // For up to 50 s nobody presses anything, and the fish must not break away. The fight can
  // therefore still be won in the loop after it, which keeps the bar on the fish.
  for (int i = 0; i < 3000 && game.fight(); ++i) game.Pass(1 / 60.0f, false);
  EXPECT_FALSE(game.fishBreaks());
  for (int i = 0; i < 6000 && game.fight(); ++i)
    game.Pass(1 / 60.0f, game.fight()->Bar() < game.fight()->Mark());
  EXPECT_EQ(game.status(), FishingManager::SUCCESS);
  EXPECT_EQ(PlayerData::get().playerItems.GetResourcesCount(58), 1);
  EXPECT_EQ(game.CountFishes().caught, 0);
  EXPECT_FALSE(CraftingCatalogue::get().GetCraftable(FishingManager::SilverRod));
  auto& lakes = *engine::FindFirst<LakeNavigator>();
  lakes.Search();
  ASSERT_FALSE(lakes.lakes().empty());
  Do("go 300 80 300");
  Pass(2.5);
  EXPECT_EQ(lakes.Owner().ChildCount(), 0)
      << "there are no signs to other lakes, because all have the same fish";
}

TEST_F(SimpleFishing, FishingEndsAtNightfallAndCannotBeginAtNight) {
  Start("monster-nights");
  FishingTest::GoToTheWater();
  FishingTest::BeginToFish();
  SunController& sun = *SunController::Current();
  // Time of day is a fraction of the full day, so this is 2 s before nightfall. After 1 s the
  // player still fishes; after 3 s night has ended it.
  sun.SetCurrentTimeOfDay(sun.nightStartTime - 2 / sun.secondsInFullDay);
  Pass(1);
  ASSERT_EQ(Do("screen"), "States.FishingState");
  Pass(2);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_TRUE(Survival::get().nightActivated());
  FishingTest::BeginToFish();
  EXPECT_TRUE(States::IsPlaying()) << "fishing can't begin at night";
}

// Runs in a process of its own: catches a fish, tells the test below, and waits to be killed.

TEST(FishingVictim, DISABLED_IsKilledRightAfterACatch) {
  // GoogleTest skips names with the prefix DISABLED_ unless told otherwise, so an ordinary run
  // doesn't get stuck here. The folder comes from the environment, which the parent test sets.
  // Errors abort the process, so that it never sends its signal.
  engine::Device::SetDataFolder(std::getenv("FISHING_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!Store::Open()) std::abort();
  StartGame();
  auto& game = Manager::Get<FishingManager>();
  // The break at the end makes this stop after the first fish of the table. The parent looks for
  // Trash_1 in the store, so that fish has to come first.
  for (const Fish& fish : game.fishes().fish) {
    game.nextFish = &fish;
    for (int i = 0; game.status() != FishingManager::SUCCESS; ++i) {
      if (i == 10'000) std::abort();
      const BarFight* fight = game.fight();
      if (!fight) game.FishingButtonClicked();
      if (game.status() == FishingManager::FIGHT && !game.fishConfigOnHook().fish) std::abort();
      game.Pass(1 / 60.0f, fight && fight->Bar() < fight->Mark());
    }
    break;
  }
  // One frame and 50 ms of real time are all that the game gets between the catch and the signal,
  // so the catch must be saved by then.
  engine::Loop::Frame(0.02);
  usleep(50'000);
  // Writes one byte to descriptor 3 as the signal that the catch is made. Then pause() keeps the
  // process alive until it is killed, so that no regular exit can save anything.
  if (write(3, "", 1) == 1) pause();
}

TEST(KilledFishing, ACaughtFishSurvivesAKillOfTheGame) {
  const std::string folder = FreshFolder();
  // Set before the second process starts, which inherits the environment and so uses the same
  // folder as this test.
  setenv("FISHING_FOLDER", folder.c_str(), 1);
  engine::Device::SetDataFolder(folder);
  ASSERT_TRUE(LiveUntilKilled("FishingVictim.*", 1));
  ASSERT_TRUE(Store::Open());
  // The weight in the collection and the resources in the inventory are stored under separate
  // keys, and both must have survived.
  EXPECT_GT(Store::GetInt("fishing.collection.Trash_1.weight"), 0);
  EXPECT_NE(Store::GetText("player.equipment").find("resources"), std::string::npos);
  Store::Close();
  engine::Device::SetDataFolder("");
  std::filesystem::remove_all(folder);
}

TEST_F(FishingTest, KindsOfFishInALakeNeverChange) {
  auto& lakes = *engine::FindFirst<LakeNavigator>();
  lakes.Search();
  const std::size_t before = lakes.lakes().size();
  ASSERT_GT(before, 0u);
  lakes.Search();
  EXPECT_EQ(lakes.lakes().size(), before) << "each lake is found once";
  for (const auto& lake : lakes.lakes()) {
    EXPECT_GE(lake.batch, 0);
    EXPECT_LT(lake.batch, FishTable::Waters);
    EXPECT_EQ(lakes.GetCurrentLakeBatch(lake.position), lake.batch);
    // No lake has the kind -1, so the check below can succeed only if the fishing screen has set
    // the value itself.
    game.water = -1;
    auto parameter = std::make_shared<States::FishingStateStartParameter>();
    parameter->water = lake.position;
    screens.PushState<States::FishingState>(parameter);
    Pass(0.3);
    EXPECT_EQ(game.water, lake.batch) << "the fishing screen uses the lake's kind";
  }
}
}  // namespace
