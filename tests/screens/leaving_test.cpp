// Tests that Escape closes every screen, and that every screen copes with two presses at once, with
// a loss of the window's focus, and with the end of the game.
#include "economy/ad_for_respawn_state.h"
#include "economy/watch_x_ads_pop_up_state.h"
#include "engine/canvas/pointer.h"
#include "engine/input/devices.h"
#include "framework/config/model_manager.h"
#include "gifts/daily_rewards_state.h"
#include "player/inventory/tickets_manager.h"
#include "player/inventory/tickets_module.h"
#include "quests/adventure/adventure_quest_state.h"
#include "screens/loading/loading_state.h"
#include "screens/popups/generic_popup_state.h"
#include "tests/worlds/play.h"
#include "worlds/screens/save_world_check_state.h"

namespace {
using namespace Play;
using namespace States;
using engine::Key, engine::MouseButton;
namespace Devices = engine::Devices;
using Popup = GenericPopupStateStartParameter;

StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }

// An omitted argument leaves the right button with an empty function, and the left button is given
// no callback at all.
std::shared_ptr<Popup> Question(std::function<void()> yes = {}) {
  auto question = std::make_shared<Popup>();
  question->configureMessage = Popup::Text("", "Yes?");
  question->configureLeftButton = Popup::Button("", "no");
  question->configureRightButton = Popup::Button("", "yes", std::move(yes));
  return question;
}

/// Returns a start parameter that the screen accepts. It is null for most screens.
StartParameterPtr ParameterFor(const State& screen) {
  const engine::Type& type = screen.GetType();
  // The callbacks pop the state stack themselves, because a screen may leave its closing to
  // whoever opened it.
  auto close = [] { Screens().PopState(); };
  if (type.Is(engine::Type::Of<AdForRespawnState>())) {
    auto lost = std::make_shared<AdForRespawnStartParameter>();
    lost->onAccept = lost->onRefuse = close;
    return lost;
  }
  if (type.Is(engine::Type::Of<GenericPopupState>())) return Question();
  if (type.Is(engine::Type::Of<WatchXAdsPopUpState>()))
    return std::make_shared<WatchXAdsPopUpStateStartParameter>();
  if (type.Is(engine::Type::Of<SaveWorldCheckState>()))
    return std::make_shared<SaveWorldStartParameter>(Worlds().GetLoadedWorld(), true, close, close);
  if (type.Is(engine::Type::Of<AdventureQuestState>())) {
    auto talk = std::make_shared<AdventureQuestStateParameter>();
    talk->data.mainText = "Hello!";
    talk->speaker = "potter";
    talk->onUserClicked = [](int) {};
    return talk;
  }
  // This type is matched by its full name and not through Type::Of, so the string must follow the
  // class's name. After a rename this would still compile, and the screen would get the null
  // below.
  if (type.fullName == "States.PolicyPopupState")
    return std::make_shared<PolicyPopupStateStartParameter>();
  return nullptr;
}

struct LeavingTest : GameTest {
  LeavingTest() { Pass(1); }

  // The frame between press and release lets the game see the key held down. The wait afterwards
  // gives a screen time to react before the test looks.
  void Tap(Key key) {
    Devices::Press(key);
    Frame();
    Devices::Release(key);
    Pass(0.2);
  }
  // Checks that the pushed type became the very object that was passed in, so the argument must be
  // one of the manager's own instances. A failed ASSERT leaves this helper only: the calling test
  // goes on.
  void Open(const State& screen) {
    Screens().PushState(screen.GetType(), ParameterFor(screen));
    Pass(0.7);
    ASSERT_EQ(Screens().currentState(), &screen) << screen.GetType().fullName << log;
  }
  /// Clicks the widget and presses the key in the same frame, as it can happen in a long frame.
  void PressTogether(const engine::Object& widget, Key key) {
    const auto spot = engine::Pointers::FindSpot(widget);
    // The helper ends here if no usable spot was found, so that no press lands on some other
    // pixel.
    ASSERT_EQ(spot.problem, "") << widget.Name();
    Devices::MoveMouse(spot.pixel);
    // No frame may run between the two presses, or the game would handle them one after the other
    // and the test would lose its point.
    Devices::Press(MouseButton::Left);
    Devices::Press(key);
    Frame();
    Devices::Release(MouseButton::Left);
    Devices::Release(key);
    Pass(0.2);
  }
  /// Returns the screens that a player can open over a world and close again.
  static std::vector<State*> Popups() {
    auto all = Screens().Owner().GetAllInChildren<State>();
    std::erase_if(all, [](const State* screen) {
      // The short name decides. "LoadLevelState" is listed by itself because it does not contain
      // "Loading". The suffix and prefix rules below also take in screens added later with such
      // names, which then need tests of their own.
      const std::string& name = screen->GetType().shortName;
      return name.find("Loading") != name.npos || name == "LoadLevelState" ||
             name == "TitleState" || name == "GameplayState" ||
             name == "CutScenesState" ||                 // closes by itself without a cut-scene
             name == "IsometricObjectPlacementState" ||  // needs a blueprint; has its own test
             name == "ChatBotState" ||                   // needs a villager; has its own test
             name == "RhythmicMinigameState" ||          // needs a stage; has its own test
             name == "SpinableMachineState" ||           // closes by itself without a machine
             name.ends_with("PackState") ||              // closes by itself when no pack waits
             name.starts_with("Cooking") ||              // these need a kitchen
             name == "ChooseFactionState";               // the player must choose
    });
    return all;
  }
};

TEST_F(LeavingTest, EscapeClosesEveryScreen) {
  const auto all = Popups();
  // Guards the loop: if the filter removed too much, or no states were found, the test would pass
  // without having opened anything.
  EXPECT_GT(all.size(), 20u);
  for (const State* screen : all) {
    Open(*screen);
    Tap(Key::Escape);
    EXPECT_TRUE(States::IsPlaying()) << screen->GetType().fullName << ": " << Do("screen");
    // Clears away a screen that Escape failed to close, so that one failure does not spoil the
    // rounds after it.
    States::ReturnToPlay();
    Pass(0.1);
  }
}

TEST_F(LeavingTest, EveryScreenSurvivesALossOfFocus) {
  for (const State* screen : Popups()) {
    Open(*screen);
    Devices::Press(Key::Escape);
    // The focus goes while Escape is still down and before a frame has handled it. The test sends
    // no release of its own.
    Devices::Focus(false);
    Pass(0.1);
    Devices::Focus(true);
    Pass(0.1);
    // The loss of focus may itself have opened the pause menu, so the test does not ask which
    // screen is on top. It asks that the way back to play still works and that time runs at its
    // normal speed again.
    States::ReturnToPlay();
    Pass(0.1);
    EXPECT_TRUE(States::IsPlaying()) << screen->GetType().fullName;
    EXPECT_EQ(engine::Clock::Scale(), 1);
  }
}

TEST_F(LeavingTest, ClosingTheWindowOverAnyScreenSavesTheWorld) {
  Do("go 0 75 0");
  Pass(1);
  Put(2, 75, 0, 5);
  // Nothing is closed between the rounds, so the screens pile up and the window is closed over the
  // whole stack.
  for (const State* screen : Popups()) Open(*screen);
  // From here on the log holds just what closing and restarting write, which is what the search
  // for "error" is about.
  log.clear();
  CloseAndStart();
  EXPECT_EQ(log.find("error"), log.npos) << log;
  // The block was set before the screens were opened, so finding it after the restart shows that
  // the world was saved on the way out.
  EXPECT_EQ(Cell(2, 75, 0), 5);
}

TEST_F(LeavingTest, AClickAndAKeyInOneFrameCloseOnlyOneScreen) {
  for (State* screen : Popups()) {
    const std::string& name = screen->GetType().shortName;
    if (name == "PauseState" || name == "ChangeClothesState") continue;  // these lead back to play
    // The pause menu lies beneath the tested screen as a witness. If the click and the key each
    // closed a screen, the menu would go too and the game would be back in play.
    States::OpenMenu();
    Pass(0.3);
    Open(*screen);
    // The cast is to a reference, so a screen that is no ViewState throws std::bad_cast here
    // instead of giving null. Such a screen has to be skipped above.
    PressTogether(dynamic_cast<ViewState&>(*screen).WayOut()->Owner(), Key::Escape);
    EXPECT_EQ(Do("screen"), "States.PauseState") << name;
    States::ReturnToPlay();
    Pass(0.1);
  }
}

TEST_F(LeavingTest, TheSecondHalfOfADoubleClickDigsNothing) {
  Do("turn 0 -250");
  Pass(0.5);
  const std::string ground = Do("aim");
  // With nothing in reach, the aim would stay the same whatever the clicks did, and the test would
  // prove nothing.
  ASSERT_NE(ground, "none");
  auto click = [this] {
    Do("hold MouseLeft 0.08");
    Pass(0.1);
  };
  States::OpenMenu();
  Pass(0.5);
  Devices::MoveMouse(engine::Pointers::FindSpot(*engine::FindObject("returnButton")).pixel);
  click();
  ASSERT_TRUE(States::IsPlaying());
  // The first click closed the menu through its button. This one follows after the short wait in
  // the lambda and falls into play, where it must leave the aimed block alone.
  click();
  // Half a second separates the next click from the pair, so that it counts as a new one.
  Pass(0.5);
  EXPECT_EQ(Do("aim"), ground);
  click();
  Pass(0.5);
  EXPECT_NE(Do("aim"), ground) << "a new click digs";
}

TEST_F(LeavingTest, AClickAndAKeyInOneFramePayOnlyOnce) {
  auto& tickets = Manager::Get<TicketsManager>();
  const int fee =
      Gameplay::ModelManager::Of<Common::Managers::TicketsModule>().GetTicketsForEntrance();
  // Adds the difference, whatever the player owned, so that exactly one fee is there. A single
  // payment must then leave 0.
  tickets.AddTickets(fee - tickets.ownedTickets());
  int games = 0;
  States::OpenMenu();
  Pass(0.3);
  tickets.TakeEntranceFee([&] { ++games; });
  Pass(0.5);
  PressTogether(*engine::FindObject("rightButton"), Key::Enter);
  EXPECT_EQ(games, 1);
  EXPECT_EQ(tickets.ownedTickets(), 0);
  EXPECT_EQ(Do("screen"), "States.PauseState");
  // With 0 tickets left, Spend must both return false and leave its callback uncalled.
  EXPECT_FALSE(tickets.Spend(1, [&] { ++games; }));
  EXPECT_EQ(games, 1) << "nothing is sold without tickets";
}

TEST_F(LeavingTest, EscapeDuringTheDailyRewardClosesOnlyThatScreen) {
  States::OpenMenu();
  Pass(0.3);
  Open(Screens().GetStateInstance<DailyRewardsState>());
  PressTogether(*engine::FindObject("claimButton"), Key::Escape);
  // The wait is much longer than in the other tests, so that a second close that came late, after
  // the claim, would be noticed as well.
  Pass(3);
  EXPECT_EQ(Do("screen"), "States.PauseState");
}

}  // namespace
