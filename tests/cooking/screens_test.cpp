// Tests of the cooking screens: from a world into a kitchen, through its days and lessons, and
// back.
#include <filesystem>
#include <random>
#include <set>

#include "common/scene/renderers_bounds.h"
#include "cooking/cooking_manager.h"
#include "cooking/lessons/recipe_tutorial.h"
#include "cooking/screens/after_stage.h"
#include "cooking/screens/before_stage.h"
#include "cooking/screens/cooking_gameplay_state.h"
#include "cooking/screens/upgrades.h"
#include "cooking/work_controller.h"
#include "engine/core/scene.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/store/store.h"
#include "framework/config/translations_manager.h"
#include "player/player.h"
#include "tests/full_disk.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using Cooking::WorkController;

struct KitchenScreensTest : GameTest {
  // Returns once the screen before the day is shown, so that a test can press its buttons at once.
  static void Enter(const std::string& key = "modes.kitchen") {
    Manager::Get<Cooking::CookingManager>().GoToCooking(key);
    WaitFor("States.CookingBeforeStageState");
  }
  // Waits at most 100 * 0.1 = 10 seconds of game time. A failed ASSERT leaves only this function,
  // so the calling test goes on and may report further errors.
  static void WaitFor(const std::string& screen) {
    for (int i = 0; i < 100 && Do("screen") != screen; ++i) Play::Pass(0.1);
    ASSERT_EQ(Do("screen"), screen);
  }
  // An empty answer means that the button was pressed. The short pass lets the press take effect
  // before the next step.
  static void Press(const std::string& button) {
    ASSERT_EQ(Do("press " + button), "");
    Play::Pass(0.1);
  }
  /// Returns the text that the current lesson shows.
  static std::string LessonText() {
    auto* panel = engine::FindFirst<RecipeTutorial>();
    return panel ? panel->words->defaultText : "nothing";
  }
  // The state is asked for anew at each call, so the tests keep no reference to it between days.
  static States::CookingGameplayState& Day() {
    return Manager::Get<StateMachineManager>().GetStateInstance<States::CookingGameplayState>();
  }
};

TEST_F(KitchenScreensTest, WorldIsUnchangedAfterTwentyKitchenVisits) {
  Do("go 0 80 0");
  Do("have Wood 7");
  // The count is read back after the first command, so the test doesn't depend on what the player
  // owned before.
  const std::string wood = Do("have Wood 0");
  for (int visit = 0; visit < 20; ++visit) {
    // Each visit adds one more block beside the earlier ones, and all of them are checked after
    // each return. A block lost in any of the saves is therefore noticed, with the number of the
    // visit.
    Put(2 + visit, 75, 0, 5);
    const auto position = Player::get()->Owner().Position();
    // Even visits go to the kitchen of a block, odd ones to the menu's kitchen.
    Enter(visit % 2 ? "modes.kitchen" : "12.5..-4");
    EXPECT_FALSE(States::IsWorldOpen());
    // The world is unloaded during the visit, so what is compared afterwards has been loaded
    // again.
    EXPECT_FALSE(Worlds().GetLoadedWorld());
    Press("leave");
    WaitForWorld();
    EXPECT_FALSE(WorkController::Exists());
    EXPECT_LT(glm::distance(Player::get()->Owner().Position(), position), 0.1f);
    for (int i = 0; i <= visit; ++i) ASSERT_EQ(Cell(2 + i, 75, 0), 5) << "visit " << visit;
  }
  EXPECT_EQ(Do("have Wood 0"), wood);
}

TEST_F(KitchenScreensTest, KitchenDoesNotOpenIfTheWorldCannotBeSaved) {
  Do("go 0 80 0");
  Do("world save");
  // This block is placed after the save, so the world has a change that would be lost if the
  // kitchen opened without saving.
  Put(2, 75, 0, 5);
  {
    // The disk is full only within this scope. The visit after it shows that a failed attempt
    // doesn't block the next one.
    FullDisk full;
    Manager::Get<Cooking::CookingManager>().GoToCooking();
    Play::Pass(1);
    EXPECT_EQ(Do("screen"), "States.GenericPopupState") << "a popup tells the reason";
    Manager::Get<StateMachineManager>().PopState();
    Play::Pass(0.5);
    EXPECT_TRUE(States::IsPlaying());
    // The unsaved block must still be there, as the player never left the world.
    EXPECT_EQ(Cell(2, 75, 0), 5);
  }
  Enter();
}

TEST_F(KitchenScreensTest, FirstKitchenBlockSharesItsProgressWithTheMenusKitchen) {
  // Makes a whole visit and returns the key that the kitchen used, which stays set after the
  // player has left.
  auto keyOf = [](const std::string& key) {
    Enter(key);
    Press("leave");
    WaitForWorld();
    return Cooking::WorkData::currentKey;
  };
  EXPECT_EQ(keyOf("1.2..3"), "modes.kitchen");
  EXPECT_EQ(keyOf("4.5..6"), "4.5..6");
  // The first block is asked again after another one, since the link must belong to that block and
  // not to whichever kitchen was opened last.
  EXPECT_EQ(keyOf("1.2..3"), "modes.kitchen");
}

TEST_F(KitchenScreensTest, ADayBegunAgainIsAsItWas) {
  Enter();
  Press("start");
  WaitFor("States.CookingGameplayState");
  Play::Pass(3);
  // Money and a used portion give the abandoned day something to undo.
  WorkController::Current().Earn(50);
  // A cast to a reference throws if the device is of another type, so the test can't go on with a
  // null pointer.
  auto& tomatoes = dynamic_cast<Cooking::BaseIngredientDevice&>(
      *WorkController::Current().workPlace->Find("tomato"));
  tomatoes.OnInteraction(*WorkController::Current().worker);
  EXPECT_EQ(tomatoes.portionsLeft(), tomatoes.portionsMax - 1);
  Press("pause");
  const float timer = WorkController::Current().wave->timer;
  Play::Pass(5);
  // Five seconds pass on the pause screen, and the timer of the day must not move at all.
  EXPECT_EQ(WorkController::Current().wave->timer, timer) << "the kitchen waits";
  Press("leave");
  // Leaving asks for confirmation: the left button returns to the pause screen, the right one
  // gives up the day.
  Press("leftButton");
  EXPECT_EQ(Do("screen"), "States.CookingPauseState") << "the player changed his mind";
  Press("leave");
  Press("rightButton");
  WaitFor("States.CookingBeforeStageState");
  // The reference from before is used again: the kitchen stays loaded when a day is given up, and
  // its devices are refilled in place.
  EXPECT_EQ(tomatoes.portionsLeft(), tomatoes.portionsMax);
  EXPECT_EQ(WorkController::Current().workData.money(), 0);
  // The abandoned day isn't counted, so the same day is played again.
  EXPECT_EQ(WorkController::Current().workData.wave(), 0);
  Press("start");
  WaitFor("States.CookingGameplayState");
  EXPECT_EQ(WorkController::Current().wave->moneyCollected, 0);
}

TEST_F(KitchenScreensTest, BoughtFurnitureIsPaidOnceAndAppearsInTheKitchen) {
  Enter();
  auto& kitchen = WorkController::Current();
  auto& plant = *kitchen.workPlace->Find("plant");
  kitchen.workData.SetPrestigeLevel(2);
  // The money covers the price once and leaves 10, so a second payment would show in the remaining
  // sum.
  kitchen.workData.SetMoney(plant.GetUnlockPrice() + 10);
  Press("upgrades");
  Press("furniture");
  EXPECT_FALSE(plant.Owner().Active());
  auto& screen = *engine::FindFirst<States::CookingUpgradesStateConnector>();
  // The button is clicked directly, with no frame between the clicks, so the screen has no time to
  // redraw before the second one.
  screen.upgradeButton->Click();
  screen.upgradeButton->Click();  // both in one frame
  Play::Pass(0.1);
  EXPECT_TRUE(plant.Owner().Active());
  // Level 0 shows that the second click wasn't taken as an upgrade of what the first one had
  // bought.
  EXPECT_EQ(plant.GetUpgradeLevel(), 0);
  EXPECT_EQ(kitchen.workData.money(), 10);
}

TEST_F(KitchenScreensTest, ADoubleClickThatBuysADeviceDoesntUpgradeIt) {
  Enter();
  auto& kitchen = WorkController::Current();
  auto& lettuce = *kitchen.workPlace->Find("lettuce");
  kitchen.workData.SetPrestigeLevel(2);
  kitchen.workData.SetMoney(1000);
  Press("upgrades");
  Press("returnButton");
  Press("lettuce");
  auto& screen = *engine::FindFirst<States::CookingUpgradesStateConnector>();
  // The spot is found once and then clicked by its pixel, as a finger would do, whatever the
  // button offers by then.
  const auto button = engine::Pointers::FindSpot(screen.upgradeButton->Owner()).pixel;
  auto click = [button] { Do(engine::Join("click ", button.x, " ", button.y)); };
  Play::Pass(0.5);
  // The first click unlocks the device. The second follows at once, when the same button already
  // offers an upgrade, and must do nothing.
  click();
  click();
  EXPECT_TRUE(lettuce.Unlocked());
  EXPECT_EQ(lettuce.GetUpgradeLevel(), 0);
  // Half a second later the button counts each click again, even two in quick succession: level 0
  // becomes 2.
  Play::Pass(0.5);
  click();
  click();
  EXPECT_EQ(lettuce.GetUpgradeLevel(), 2) << "the player wants two upgrades";
}

TEST_F(KitchenScreensTest, UpgradeRowShowsTheValueAndTheNextGain) {
  Enter();
  // Brings all devices to a level, each limited by its own highest one, and returns the rows of
  // the upgrades screen joined with bars. The levels are set before the screen opens, and the
  // screen is closed again for the next call.
  auto rowsAt = [](int level) {
    for (auto& device : WorkController::Current().workPlace->devices())
      WorkController::Current().workData.SetUpgradeLevel(device->Key(),
                                                         std::min(level, device->MaxLevel()));
    Press("upgrades");
    std::string rows;
    for (auto* row : engine::FindAll<GameUI::UpgradeBar>()) rows += row->upgradeName->text + "|";
    Press("returnButton");
    return rows;
  };
  using Common::Managers::TranslationsManager;
  const auto speed = TranslationsManager::GetText("cooking.upgrade.speed", "SPEED");
  const auto coins = TranslationsManager::GetText("cooking.upgrade.coins", "COINS");
  // Level 0 shows the value and the change that the next level brings.
  EXPECT_EQ(rowsAt(0), speed + ": 2.00 -0.02|" + coins + ": 10.00 +1.20|");
  // The limit turns 1000 into the highest level. The values fit 49 steps: 2.00 - 49 * 0.02 = 1.02
  // and 10.00 + 49 * 1.20 = 68.80.
  EXPECT_EQ(rowsAt(1000), speed + ": 1.02|" + coins + ": 68.80|") << "the last level has no gain";
}

TEST_F(KitchenScreensTest, NewlyAvailableFoodIsMarkedUntilThePlayerWasInTheShop) {
  // Counts the marks, from 0 to 2: one on the picture of the lettuce, one on the button that leads
  // to the upgrades. The screen is looked up at each call because the test leaves it and comes
  // back.
  auto marks = [] {
    auto& screen = *engine::FindFirst<States::CookingBeforeStageStateConnector>();
    const engine::Object* lettuce = screen.foodPreviews->Find("lettuce");
    return (lettuce->Find("exclamation-mark") != nullptr) +
           (screen.upgradesButton->Owner().Find("exclamation-mark") != nullptr);
  };
  Enter();
  EXPECT_EQ(marks(), 0);
  WorkController::Current().workData.SetPrestigeLevel(2);
  Press("upgrades");
  Press("returnButton");
  // Both marks are there after the first return from the upgrades. They are gone only after the
  // screen was opened through the lettuce itself.
  EXPECT_EQ(marks(), 2);
  Press("lettuce");
  // A press on a dish must open the upgrades at that dish, not at the first one in the list.
  EXPECT_EQ(engine::FindFirst<States::CookingUpgradesStateConnector>()->deviceName->text,
            WorkController::Current().workPlace->Find("lettuce")->TranslatedName());
  Press("returnButton");
  EXPECT_EQ(marks(), 0);
}

TEST_F(KitchenScreensTest, AKitchenCanUseItsOwnScene) {
  namespace fs = std::filesystem;
  // The copy needs an existing parent folder. It goes into the test's own folder, which is then
  // mounted as a further source of resources.
  fs::create_directories(folder + "/more/scenes");
  fs::copy(TestFolder + "/../content/scenes/Cooking", folder + "/more/scenes/Diner");
  engine::Resources::Mount(folder + "/more");
  Manager::Get<Cooking::CookingManager>().GoToCooking("diner", "Diner");
  WaitFor("States.CookingBeforeStageState");
  EXPECT_EQ(WorkController::Current().Owner().GetScene().Name(), "Diner");
  Press("leave");
  WaitForWorld();
  EXPECT_FALSE(WorkController::Exists());
}

TEST_F(KitchenScreensTest, CookingLessonIsRepeatedIfThePlayerLeftTheKitchenDuringIt) {
  Enter();
  // Starts a day twice and leaves it in the middle of the lesson. The second visit finds the
  // lesson running only if the first one didn't count it as taught.
  auto comesAgain = [](const char* lesson) {
    for (int visit = 0; visit < 2; ++visit) {
      Press("start");
      // Nine seconds are enough for the lesson to have begun.
      Play::Pass(9);
      EXPECT_TRUE(Day().isTutorial()) << lesson << ", visit " << visit;
      Do("hold Escape 0.1");
      WaitFor("States.CookingPauseState");
      Press("leave");
      Press("rightButton");
    }
  };
  // The three calls depend on their order. Each lesson comes only when those before it are marked
  // as taught, so the test sets these marks itself between the calls.
  comesAgain("the dish");
  auto& kitchen = WorkController::Current();
  for (const auto* dish : kitchen.recipesList->GetAvaibleProducts())
    kitchen.workData.ProductTutorialShown(dish->Key());
  comesAgain("the table and the trash can");
  engine::Store::Set("trash.tutorial", 1);
  comesAgain("the recipe");
}

TEST_F(KitchenScreensTest, LateTapDoesNotSkipTheResultsScreen) {
  Enter();
  Press("start");
  // A time far beyond the limit of any day ends the day at once.
  WorkController::Current().wave->timer = 1e6f;
  WaitFor("States.CookingAfterStageState");
  Play::Pass(0.5);
  // The click goes to the place of the button half a second after the results appear, as from a
  // player who was still tapping in the kitchen. The results must stay, and a second later the
  // same button must work.
  const auto ok = engine::FindObject("ok")->Get<engine::Area>()->OnScreen().Center();
  Do(engine::Join("click ", ok.x, " ", ok.y));
  Play::Pass(1);
  ASSERT_EQ(Do("screen"), "States.CookingAfterStageState");
  Press("ok");
  WaitFor("States.CookingBeforeStageState");
}

TEST_F(KitchenScreensTest, PlayerWhoServedEveryGuestIsToldHowToEarnMore) {
  Enter();
  Press("start");
  auto& wave = *WorkController::Current().wave;
  // All guests are counted as happy though no money was earned. The goal is thus missed, and the
  // results must show the advice instead of the message of failure.
  wave.happyCustomers = static_cast<int>(wave.customers.size());
  wave.timer = 1e6f;
  WaitFor("States.CookingAfterStageState");
  auto& results = *engine::FindFirst<States::CookingAfterStageStateConnector>();
  EXPECT_TRUE(results.allHappy->Active());
  EXPECT_FALSE(results.goalFailedGO->Active());
}

TEST_F(KitchenScreensTest, TapThatClosesARecipeAlsoDoesWhatItDoesWithoutIt) {
  Enter();
  auto& kitchen = WorkController::Current();
  // With all lessons marked as taught the day is an ordinary one, and no lesson covers the order
  // or takes the taps.
  for (const auto* dish : kitchen.recipesList->GetAvaibleProducts())
    kitchen.workData.ProductTutorialShown(dish->Key());
  engine::Store::Set("trash.tutorial", 1);
  engine::Store::Set("recipe.tutorial.shown", 1);
  Press("start");
  WaitFor("States.CookingGameplayState");
  auto& view = *engine::FindFirst<States::CookingGameplayStateConnector>();
  // Returns null until a guest is there and has an order, so it serves both for waiting and for
  // finding the panel.
  auto orderPanel = [&]() -> Cooking::CookingOrderPanel* {
    const auto* guest = engine::FindFirst<Cooking::Customer>();
    return guest ? view.marks->PanelOf(*guest) : nullptr;
  };
  for (int i = 0; i < 200 && !orderPanel(); ++i) Play::Pass(0.1);
  ASSERT_TRUE(orderPanel());
  // The frames between touch and lift let the game see a finger that goes down and up again. The
  // longer pass afterwards keeps two taps from running together.
  auto tap = [](engine::vec2 pixel) {
    engine::Devices::Touch(0, pixel);
    Play::Pass(0.1);
    engine::Devices::Lift(0);
    Play::Pass(0.6);
  };
  const auto order = orderPanel()->Owner().Get<engine::Area>()->OnScreen().Center();
  // Three taps on the same spot open, close and open the recipe. The second one would fail if the
  // tap that closes it also opened it again.
  for (const bool opens : {true, false, true}) {
    tap(order);
    EXPECT_EQ(view.lessons->RecipeCloseButton() != nullptr, opens);
  }
  const auto& tomatoes = kitchen.workPlace->Find("tomato")->Owner();
  // The recipe is still open from the third tap. This tap must close it and also send the worker
  // to the tomatoes. It aims at the middle of what is drawn, as the position of an object can lie
  // at its edge.
  tap(engine::vec2(kitchen.mainCam->ToScreen(
      tomatoes.Position() + Common::Utils::RenderersBounds::MiddlePoint(tomatoes))));
  EXPECT_FALSE(view.lessons->RecipeCloseButton());
  EXPECT_TRUE(kitchen.worker->busy());
}

/// An additional recipe for raw pizza, which takes precedence over the kitchen's own recipe.
struct RawPizza {
  // The held dish is the name of a template and is written with hyphens, while usedOn goes into
  // the recipe as it is, with dots, as in fresh.tomato.
  const char *name, *held, *usedOn;
};
// GoogleTest finds this function by its name and makes the name of each test from its output, so
// the names must be unique and without spaces or hyphens.
void PrintTo(const RawPizza& recipe, std::ostream* out) { *out << recipe.name; }
std::string Translated(const char* key) {
  return Common::Managers::TranslationsManager::GetText(key, key);
}
struct DishLessonTest : KitchenScreensTest, testing::WithParamInterface<RawPizza> {};

TEST_P(DishLessonTest, LessonTeachesToServeADishAndThenToUseTheTrashCan) {
  Enter();
  auto dish = [](const std::string& name) {
    return engine::Load<engine::Template>("cooking/dishes/" + name);
  };
  auto& recipes = WorkController::Current().recipesList->recipes;
  // The recipe is put at the front of the list because the first match wins there. This must
  // happen before the day starts, as the lesson is made from the recipes.
  recipes.insert(recipes.begin(), {dish(GetParam().held), GetParam().usedOn, dish("raw-pizza")});
  Press("start");
  std::set<std::string> shownTexts;
  auto wasShown = [&](const char* key) { return shownTexts.contains(Translated(key)); };
  // The last text alone isn't enough, since the lesson still runs while that text is shown.
  auto isOver = [&] { return wasShown("cooking.tut.trash.6") && !Day().isTutorial(); };
  // At most 400 * 0.3 = 120 seconds of game time, so a lesson that hangs ends in a failure that
  // names its text.
  for (int i = 0; i < 400 && !isOver(); ++i) {
    Play::Pass(0.3);
    shownTexts.insert(LessonText());
    // Nothing may be done while the lesson asks the player to wait, for example for a dish to
    // cook.
    if (LessonText() == Translated("cooking.tut.wait")) continue;
    if (auto* guide =
            engine::FindFirst<Cooking::CookingTutorialGenerator>()->Owner().Get<GenericTutorial>();
        guide && guide->IsRunning())
      guide->tutorialSteps[0].tutorialCallbacks[0].DoIt();
  }
  EXPECT_TRUE(isOver()) << "the lesson waits at: " << LessonText();
  Play::Pass(0.1);
  EXPECT_TRUE(engine::Store::GetInt("trash.tutorial")) << "it isn't taught again";
  EXPECT_TRUE(WorkController::Current().workData.WasProductTutorialShown("pizza"));
  EXPECT_GT(WorkController::Current().wave->moneyCollected, 0);
  EXPECT_TRUE(wasShown("cooking.tut.burn"));
}
INSTANTIATE_TEST_SUITE_P(
    , DishLessonTest,
    testing::Values(RawPizza{"ProductOnACrate", "flat-dough", "tomato"},
                    RawPizza{"ProductOnACookedOne", "fresh-tomato", "flat.dough"},
                    RawPizza{"TwoCookedProducts", "flat-dough", "chopped.tomato"},
                    RawPizza{"TwoHeldProducts", "ball-of-dough", "fresh.tomato"}),
    testing::PrintToStringParamName());

/// Each lesson and each day must come to its end, whatever the player taps.
TEST_F(KitchenScreensTest, CookingLessonsEndEvenIfThePlayerTapsAtRandom) {
  // The same random_seed flag gives the same taps, so a failure can be repeated.
  std::mt19937 random(7u + GTEST_FLAG_GET(random_seed));
  Enter();
  auto& data = WorkController::Current().workData;
  int lessons = 0;
  for (int day = 0; day < 12; ++day) {
    // New devices each day, so that there are new lessons.
    data.SetPrestigeLevel(day + 1);
    for (auto& device : WorkController::Current().workPlace->devices())
      if (device->GetPrestigeRequired() <= day + 1) device->Unlock();
    // Unlocking changes only the saved data, so the devices in the scene are set up again before
    // the day starts.
    WorkController::Current().workPlace->InitDevices();
    Press("start");
    WaitFor("States.CookingGameplayState");
    float lessonTime = 0;
    // Each round passes 0.05 + 0.05 seconds, which is the 0.1 that time grows by.
    for (float time = 0; Do("screen") != "States.CookingAfterStageState"; time += 0.1f) {
      ASSERT_LT(time, 1500) << "day " << day;
      const bool isLesson = Day().isPlaying() && Day().isTutorial();
      if (isLesson && lessonTime == 0) ++lessons;
      // The time starts again from 0 whenever no lesson is running on the gameplay screen. A
      // lesson that goes on after a pause is therefore counted twice, which is harmless as the
      // test only needs more than none.
      lessonTime = isLesson ? lessonTime + 0.1f : 0;
      ASSERT_LT(lessonTime, 400) << "a lesson waits for ever at: " << LessonText();
      engine::Devices::Touch(
          0, {random() % engine::Window::Width(), random() % engine::Window::Height()});
      Play::Pass(0.05);
      engine::Devices::Lift(0);
      Play::Pass(0.05);
      const std::string screen = Do("screen");
      // Random taps can also open other screens. Each is answered so that the day goes on, or is
      // started again if the taps have left it.
      if (screen == "States.CookingPauseState") Do("press resume");
      if (screen == "States.GenericPopupState") Do("try press rightButton");
      if (screen == "States.WatchXAdsPopUpState") Do("press returnButton");
      if (screen == "States.CookingBeforeStageState") Do("press start");
    }
    // The results ignore early taps, so the test waits before it presses the button. A random tap
    // may have closed them already, hence the check.
    Play::Pass(1.5);
    if (Do("screen") == "States.CookingAfterStageState") Press("ok");
    WaitFor("States.CookingBeforeStageState");
  }
  EXPECT_GT(lessons, 0);
}

}  // namespace
