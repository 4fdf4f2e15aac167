// Tests of the tutorial pages, the list of keys, the hints and the first steps.
#include "common/scene/player_session.h"
#include "crafting/panels/crafting_recipes_fragment.h"
#include "engine/input/devices.h"
#include "gifts/daily_rewards_manager.h"
#include "guides/did_you_know_manager.h"
#include "guides/did_you_know_popup_state.h"
#include "guides/tutorial_states.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "screens/loading/loading_state.h"
#include "screens/pause/pause_state.h"
#include "tests/worlds/play.h"
#include "voxel/types/voxel.h"

namespace {
using namespace Play;
using engine::Devices::Press, engine::Devices::Release, engine::Key;
namespace Store = engine::Store;

// The store remembers under this key that the pages were closed. Tests delete it to see the pages
// and set it to 1 to keep them out of the way.
constexpr auto PagesShown = "hasShownMultiPageTutorial";

struct GuidesTest : GameTest {
  GuidesTest() { Store::Delete(PagesShown); }
  static std::string Screen() { return Do("screen"); }
  static void Tap(const std::string& widget) {
    Do("press " + widget);
    Play::Pass(0.2);
  }
  // Holds the key down for the whole time, since walking lasts only as long as the key is pressed.
  static void Walk(double seconds) {
    Press(Key::W);
    Play::Pass(seconds);
    Release(Key::W);
  }
};

TEST_F(GuidesTest, TheTutorialPagesOpenWhenPlayBeginsUntilThePlayerHasClosedThem) {
  auto enterAgain = [] {
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    Play::Pass(5);
  };
  // Entering twice shows that having seen the pages isn't enough; they return until the player has
  // gone through to the end.
  for (int times = 0; times < 2; ++times) {
    enterAgain();
    ASSERT_EQ(Screen(), "States.MultiPageTutorialState");
  }
  auto& pages =
      Manager::Get<StateMachineManager>().GetStateInstance<States::MultiPageTutorialState>();
  ASSERT_EQ(pages.pages.size(), 5u);
  EXPECT_EQ(Do("object leftButton"), "none");
  Play::Pass(0.5);
  // The position is found once and clicked twice without time passing in between, which Tap would
  // add. The second click must not count as a press on the next page.
  const auto next = engine::Pointers::FindSpot(*engine::FindObject("rightButton")).pixel;
  for (int i = 0; i < 2; ++i) Do(engine::Join("click ", next.x, " ", next.y));
  EXPECT_EQ(pages.page(), 1) << "a double click skips no page";
  Tap("rightButton");
  EXPECT_EQ(pages.page(), 2);
  Tap("leftButton");
  Tap("leftButton");
  EXPECT_EQ(pages.page(), 0);
  EXPECT_EQ(Do("object leftButton"), "none");
  // From page 0, four presses lead to the last of the five pages and the fifth closes them.
  for (int i = 0; i < 5; ++i) Tap("rightButton");
  EXPECT_TRUE(States::IsPlaying());
  enterAgain();
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(GuidesTest, OnlyPlayersWithAMouseReadOfIt) {
  for (const bool touch : {false, true}) {
    // The mouse case comes first. The finger is down during one frame and then lifted, so the page
    // has to remember that the player uses touch.
    if (touch) engine::Devices::Touch(1, {300, 300});
    Frame();
    engine::Devices::Lift(1);
    Do("open States.TutorialState");
    Play::Pass(0.2);
    const auto* page = engine::FindFirst<States::TutorialStateConnector>();
    ASSERT_TRUE(page);
    const std::string& text = page->text->Owner().Get<engine::Text>()->text;
    // The word searched for is Chinese for "mouse"; it must be missing exactly when the player has
    // touched the screen.
    EXPECT_EQ(text.find("鼠标") == text.npos, touch) << text;
    States::ReturnToPlay();
    Play::Pass(0.2);
  }
}

/// Returns the labels of the keys that the screen of key bindings lists, in their order. Mouse
/// buttons are called "left" and "right".
std::string ListedKeys() {
  Do("open States.KeyboardTutorialState");
  Play::Pass(0.5);
  // The leading space and the one after each label let a test search for " F " and find just the
  // whole label, not a letter within a longer one.
  std::string keys = " ";
  const auto& page = engine::FindFirst<States::KeyboardTutorialStateConnector>()->Owner();
  for (const engine::Object* row : page.Find("list")->Children()) {
    // A row may contain a mouse picture that is switched off, so an inactive one isn't listed.
    for (const char* mouse : {"left", "right"})
      if (const auto* picture = row->Find(mouse); picture && picture->Active())
        keys += mouse + std::string(" ");
    for (const auto* text : row->GetAllInChildren<engine::Text>())
      if (text->Owner().Name() == "letter") keys += text->text + " ";
  }
  return keys;
}

// Each test starts the game itself, because the edition has to be chosen at the start.
struct KeysOfEditions : Play::StoreTest {};

TEST_F(KeysOfEditions, APeacefulEditionListsNoWeaponKeys) {
  Play::Start();
  const std::string keys = ListedKeys();
  EXPECT_TRUE(keys.starts_with(" left right W A S D ")) << keys;
  EXPECT_NE(keys.find(" F "), keys.npos) << keys;
  for (const char* key : {" Q ", " Tab "}) EXPECT_EQ(keys.find(key), keys.npos) << keys;
}

TEST_F(KeysOfEditions, AMonsterEditionListsWeaponKeysButNotFlying) {
  Play::Start("monster-nights");
  const std::string keys = ListedKeys();
  // The reverse of the peaceful edition: the keys missing there must be listed here, and the F
  // found there must not.
  for (const char* key : {" Q ", " Tab "}) EXPECT_NE(keys.find(key), keys.npos) << keys;
  EXPECT_EQ(keys.find(" F "), keys.npos) << keys;
}

TEST_F(GuidesTest, HintsAppearFromTheSecondRunOnAndOpenTheirPanel) {
  // Keeps the tutorial pages closed, as they would cover the game and the checks for IsPlaying
  // would fail.
  Store::Set(PagesShown, 1);
  auto& hints = Manager::Get<DidYouKnowManager>();
  engine::Loop::Run(620, 2);
  EXPECT_TRUE(States::IsPlaying()) << "this is the first run";
  // Two increments take the session number beyond the first run, so that hints are allowed.
  Common::Utils::PlayerSession::IncrementSessionNo();
  Common::Utils::PlayerSession::IncrementSessionNo();
  for (int i = 0; i < 4 && Screen() != "States.DidYouKnowPopupState"; ++i) {
    States::ReturnToPlay();  // another popup may have opened first
    engine::Loop::Run(250, 1);
  }
  ASSERT_EQ(Screen(), "States.DidYouKnowPopupState");
  EXPECT_EQ(hints.GetDidYouKnowIndexToDisplay(), 0);
  Tap("nextHintButton");
  EXPECT_EQ(hints.GetDidYouKnowIndexToDisplay(), 1);
  Tap("goToButton");
  EXPECT_EQ(Screen(), "States.PauseState");
  const auto& menu = Manager::Get<StateMachineManager>().GetStateInstance<States::PauseState>();
  EXPECT_EQ(menu.getCurrentFragment()->Owner().Name(), "Pets");
  // Following a hint also moves on to the next one: the index was 1 before the button was pressed.
  EXPECT_EQ(hints.GetDidYouKnowIndexToDisplay(), 2);
  // After the last hint comes the first one, also if an older version had more hints.
  for (int stored : {int(hints.hints.size()) - 1, 40}) {
    Store::Set(DidYouKnowManager::currentDidYouKnowIndexID, stored);
    // An index past the end counts as 0, so the step from 40 leads to 1, while the step from the
    // last valid index leads back to 0.
    EXPECT_EQ(hints.GetDidYouKnowIndexToDisplay(), stored == 40 ? 0 : stored);
    hints.SetNextDidYouKnowIndex();
    EXPECT_EQ(hints.GetDidYouKnowIndexToDisplay(), stored == 40 ? 1 : 0);
  }
}

/// They open not only the right panel, but also the thing in it.
TEST_F(GuidesTest, AHintOpensTheMenuAndSelectsTheThingItDescribes) {
  auto& hints = Manager::Get<DidYouKnowManager>();
  auto goTo = [&](const std::string& button) {
    States::ReturnToPlay();
    Play::Pass(0.2);
    // The hint is found by a button it presses, not by its position, so hints can be added or
    // reordered without breaking this test.
    auto hint = std::ranges::find_if(
        hints.hints, [&](const auto& hint) { return std::ranges::count(hint.press, button); });
    // Inside a lambda a failed assertion leaves just the lambda; the test itself goes on with the
    // checks after goTo.
    ASSERT_NE(hint, hints.hints.end()) << button;
    // OnGoToState follows whichever hint the stored index names, so the index must be written
    // first.
    Store::Set(DidYouKnowManager::currentDidYouKnowIndexID, int(hint - hints.hints.begin()));
    hints.OnGoToState();
    // The hint opens the menu and then presses its buttons, which takes more than a frame.
    Play::Pass(2);
  };
  goTo("Car");
  // The title is looked up from the block, so the test doesn't depend on the wording or the
  // language.
  const std::string car = CraftingCatalogue::get()
                              .GetCraftable(CraftingCatalogue::get().GetCraftableIdFromBlock(640))
                              ->Title();
  bool showsCar = false;
  for (const auto* text : engine::FindAll<engine::Text>())
    showsCar |= text->text == car && text->Owner().Active();
  EXPECT_TRUE(showsCar);
  EXPECT_NE(Do("object craftButton"), "none");
  goTo("home");
  for (const char* thing : {"Table", "Bench", "Lamp"}) {
    const engine::Object* tile = engine::FindFirst<CraftingRecipesFragment>()->Owner().Find(thing);
    EXPECT_TRUE(tile && tile->Active()) << thing;
  }
  goTo("changeWorld");
  EXPECT_EQ(Screen(), "States.ChooseWorldState");
}

struct ConfiguredHints : Play::StoreTest {};

TEST_F(ConfiguredHints, VideoPictureAndTargetComeFromTheSettings) {
  // The folder has to be mounted before the game starts, so that its settings are there when the
  // hints are read.
  engine::Resources::Mount(TestFolder + "/guides/content");
  Play::Start();
  Do("open States.DidYouKnowPopupState");
  Play::Pass(0.5);
  const auto& view = *engine::FindFirst<States::DidYouKnowPopupStateConnector>();
  EXPECT_FALSE(view.film->Owner().Active()) << "the video waits for a click on its picture";
  Do("press playButton");
  Play::Pass(0.2);
  ASSERT_TRUE(view.film->Owner().Active());
  EXPECT_EQ(view.film->Owner().Get<engine::Image>()->sprite->texture,
            engine::Load<engine::Texture>("guides/hints/car"));
  Do("press goToButton");
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying()) << "state 3 opens nothing";

  // Pressing goToButton has moved the index on, so the popup now shows the second hint.
  Do("open States.DidYouKnowPopupState");
  Play::Pass(0.5);
  EXPECT_TRUE(engine::FindFirst<MovingPicture>())
      << "a hint without a picture plays its video at once";
}

struct HintsOfEditions : Play::StoreTest {
  static DidYouKnowManager& Hints() { return Manager::Get<DidYouKnowManager>(); }
};

TEST_F(HintsOfEditions, HintsForMissingFeaturesAreLeftOut) {
  Play::Start("journey");
  // Makes sure that there are hints to look through; with an empty list the loop below would prove
  // nothing.
  EXPECT_GT(Hints().hints.size(), 5u);
  for (const auto& hint : Hints().hints)
    EXPECT_FALSE(std::ranges::count(hint.press, "changeWorld"))
        << "in this edition the player can't choose a world";
}

TEST_F(HintsOfEditions, TheClothesHintOpensTheWardrobeIfTheEditionHasOne) {
  Play::Start("wardrobe");
  States::ReturnToPlay();
  Play::Pass(1);
  // Compares the panel member of each hint with "Clothes"; its position then becomes the stored
  // index that OnGoToState reads.
  const auto hint = std::ranges::find(Hints().hints, "Clothes", &DidYouKnowManager::Hint::panel);
  ASSERT_NE(hint, Hints().hints.end());
  Store::Set(DidYouKnowManager::currentDidYouKnowIndexID, int(hint - Hints().hints.begin()));
  Hints().OnGoToState();
  Play::Pass(2);
  EXPECT_EQ(Do("screen"), "States.DressupState");
}

struct FirstStepsTest : GuidesTest {
  // The base constructor has just deleted PagesShown, so it is set here to keep the pages away.
  // Deleting the steps' own key makes the player a new one, and the held block starts at 1 so that
  // its change to 22 can be seen.
  FirstStepsTest() {
    Store::Set(PagesShown, 1);
    Store::Delete("guides.firstSteps");
    Dunmarl::ExampleInventory::HeldBlock = 1;
  }
  // The dark mask stands for the whole tutorial: a pointer that isn't null becomes true.
  static bool Shown() { return engine::FindObject("Mask"); }
};

TEST_F(FirstStepsTest, TheTutorialShowsAnIdlePlayerHowToPlaceBricks) {
  // Nothing is pressed during this time, because the tutorial waits for an idle player.
  Play::Pass(12.5);
  ASSERT_TRUE(Shown());
  Play::Pass(1);
  // The first step asks for this key. The menu opens and the mask must be there again, now for the
  // second step.
  Press(Key::B);
  Play::Pass(0.2);
  Release(Key::B);
  Play::Pass(0.5);
  EXPECT_EQ(Screen(), "States.PauseState");
  ASSERT_TRUE(Shown());
  // Pressing through the mask picks the block: the menu closes, the player holds block 22, and the
  // third step is shown.
  Tap("Mask/Button");
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(Dunmarl::ExampleInventory::HeldBlock, 22);
  EXPECT_TRUE(Shown());
  Play::Pass(1);
  // Placing the block with the right button is the last step, so the mask goes away for good.
  Press(engine::MouseButton::Right);
  Play::Pass(0.2);
  Release(engine::MouseButton::Right);
  EXPECT_FALSE(Shown());
  Play::Pass(30);
  EXPECT_FALSE(Shown()) << "the steps don't appear again once the player has finished them";
}

TEST_F(FirstStepsTest, TheTutorialEndsWhenThePlayerWalksAndStartsTwiceAtMost) {
  PlayerData::get().playerQuests.HaveToShowOnStart();  // so that no quest list opens by itself
  // The tutorial appears in the first two rounds and walking ends it each time. In the third round
  // the player is idle just as long, but nothing appears.
  for (int time = 0; time < 3; ++time) {
    Play::Pass(13.5);
    EXPECT_EQ(Shown(), time < 2);
    Walk(0.3);
    EXPECT_FALSE(Shown());
  }
}

TEST_F(FirstStepsTest, TheTutorialEndsWhenThePlayerOpensAnotherPanel) {
  Play::Pass(13.5);
  ASSERT_TRUE(Shown());
  // This key leads to the same state as B does, but to a panel the step didn't ask for, so the
  // screen alone can't tell the two apart and the mask must go.
  Press(Key::H);
  Play::Pass(0.2);
  Release(Key::H);
  Play::Pass(0.5);
  EXPECT_EQ(Screen(), "States.PauseState");
  EXPECT_FALSE(Shown());
}

TEST_F(FirstStepsTest, TheTutorialEndsWhenThePlayerClosesTheMenu) {
  Play::Pass(13.5);
  Press(Key::B);
  Play::Pass(0.2);
  Release(Key::B);
  Play::Pass(0.5);
  // B was the key the step wanted, so the tutorial has reached the menu; leaving it without
  // choosing a block has to end the tutorial instead of keeping the mask over the game.
  Press(Key::Escape);
  Play::Pass(0.2);
  Release(Key::Escape);
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_FALSE(Shown());
}

}  // namespace
