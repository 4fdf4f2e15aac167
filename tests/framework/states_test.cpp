/*
 * Drives a stack of small screens through the StateMachineManager and checks in which order they
 * are started, frozen, unfrozen and finished. Each call on a screen appends an entry to one shared
 * string. A test requests changes, lets a frame carry them out with After(), and compares the
 * entries gathered since the last look. Other tests read the clock's scale and the mouse capture,
 * or count a button's presses, to see what the machine does to the rest of the engine.
 */
#include "engine/canvas/button.h"
#include "engine/input/devices.h"
#include "engine/input/input.h"
#include "framework/managers/managers_container.h"
#include "framework/states/state.h"
#include "tests/engine/fixture.h"

namespace {
using Common::Managers::Manager;
using Common::Managers::ManagersContainer;
using Common::Managers::StateMachineManager;
using States::StartParameterPtr;

// Shared by the screens of a test. Each entry ends in a space, so the expected texts end in one,
// too.
std::string calls;

class Screen : public States::State {
 public:
  DESCRIBE(Screen, States::State)
  void StartState(const StartParameterPtr&) override { Say("start"); }
  void UpdateState() override {}
  void FreezeState() override { Say("freeze"); }
  void UnfreezeState() override { Say("unfreeze"); }
  void FinishState() override { Say("finish"); }

 private:
  // GetType() names the actual class, so a Map logs "Map:start " although the call is made here in
  // its base.
  void Say(const std::string& what) { calls += GetType().shortName + ":" + what + " "; }
};
class Map : public Screen {
 public:
  DESCRIBE(Map, Screen)
  States::World world() const override { return {.goesOn = true, .mouseCaught = caught}; }
  // world() reads this at each call, so a test can change the answer while the Map is open.
  bool caught = true;
};
// Keeps the inherited world(), under which time stands still and the mouse is free.
class Shop : public Screen {
 public:
  DESCRIBE(Shop, Screen)
  void Leave() override { Manager::Get<StateMachineManager>().PopState(); }
};
class Eager : public Screen {  // opens another screen while it starts
 public:
  DESCRIBE(Eager, Screen)
  void StartState(const StartParameterPtr& p) override {
    Screen::StartState(p);
    // The request is made in the middle of another change. It is still carried out in the same
    // frame, after Eager's own start.
    Manager::Get<StateMachineManager>().PushState<Map>();
  }
};
// Throws before it logs anything, so "Failing:start" never appears, though "Failing:finish" does.
class Failing : public Screen {
 public:
  DESCRIBE(Failing, Screen)
  void StartState(const StartParameterPtr&) override { throw std::runtime_error("no view"); }
};

struct Screens : EngineTest {
  Screens() {
    auto& box = engine::CreateObject("box");
    box.SetActive(false);
    auto& states = engine::CreateObject("states", &box);
    // The order of the children below matters: a request for the base class Screen picks the first
    // match, which is the Map.
    states.Add<StateMachineManager>();
    (engine::CreateObject("a", &states)).Add<Map>();
    (engine::CreateObject("b", &states)).Add<Shop>();
    (engine::CreateObject("c", &states)).Add<Eager>();
    (engine::CreateObject("d", &states)).Add<Failing>();
    box.Add<ManagersContainer>();
    box.SetActive(true);
    // Drops whatever was logged during the setup.
    calls.clear();
  }
  StateMachineManager& Machine() { return Manager::Get<StateMachineManager>(); }
  std::string After() {
    Frame();
    return std::exchange(calls, "");
  }
};

TEST_F(Screens, PushingAScreenFreezesTheOneBelowUntilThePop) {
  Machine().SetState<Map>();
  EXPECT_EQ(calls, "") << "requests wait for the GUI pass";
  EXPECT_EQ(After(), "Map:start ");
  Machine().PushState<Shop>();
  EXPECT_EQ(After(), "Map:freeze Shop:start ");
  EXPECT_TRUE(Machine().IsCurrentStateA<Screen>());
  Machine().PopState();
  EXPECT_EQ(After(), "Shop:finish Map:unfreeze ");
  // SetState closes the Map first, so Eager can open the same Map again above itself within one
  // frame.
  Machine().SetState<Eager>();
  EXPECT_EQ(After(), "Map:finish Eager:start Eager:freeze Map:start ");
}

TEST_F(Screens, PopStatesUntilClosesAllScreensAboveTheGivenOne) {
  Machine().PushState<Map>();
  Machine().PushState<Shop>();
  Machine().PushState<Screen>();  // opens the first screen derived from Screen: Map, which is open
                                  // already
  After();
  // The last push moved the Map from the bottom to the top, so the stack is Shop, Map and a single
  // screen has to close.
  Machine().PopStatesUntil<Shop>();
  EXPECT_EQ(After(), "Map:finish Shop:unfreeze ");
  Machine().PopStatesUntil<Eager>();
  EXPECT_EQ(After(), "") << "a screen that isn't on the stack leaves it alone";
  EXPECT_NE(log.find("Popped, but couldn't get to (anonymous namespace).Eager!"),
            std::string::npos);
  EXPECT_TRUE(Machine().IsCurrentStateA<Shop>());
}

TEST_F(Screens, PushingAnOpenScreenMovesItToTheTop) {
  Machine().PushState<Map>();
  Machine().PushState<Shop>();
  After();
  // Even the top screen isn't left as it is: it is frozen, finished and started anew.
  Machine().PushState<Shop>();
  EXPECT_EQ(After(), "Shop:freeze Shop:finish Shop:start ");
  // The Map lies frozen below the Shop. It gets a finish and a new start, not an unfreeze.
  Machine().PushState<Map>();
  EXPECT_EQ(After(), "Shop:freeze Map:finish Map:start ");
  Machine().PopState();
  Machine().PopState();
  EXPECT_EQ(After(), "Map:finish Shop:unfreeze ") << "the last screen stays open";
  EXPECT_TRUE(Machine().IsCurrentStateA<Shop>());
}

TEST_F(Screens, PoppingTwiceInAFrameClosesOnlyOneScreen) {
  Machine().PushState<Eager>();  // Eager opens a Map above itself
  After();
  Machine().PushState<Shop>();
  After();
  // Three screens are open, so a second one could close. Both calls mean the Shop, which is on top
  // until the frame passes.
  Machine().PopState();
  Machine().PopState();
  EXPECT_EQ(After(), "Shop:finish Map:unfreeze ");

  Machine().PushState<Shop>();
  // The Shop isn't open yet, so this call means the Map. It closes below the Shop and is therefore
  // never unfrozen.
  Machine().PopState();
  EXPECT_EQ(After(), "Map:freeze Shop:start Map:finish ")
      << "only the screen that was on top when PopState was called closes";
  EXPECT_TRUE(Machine().IsCurrentStateA<Shop>());
}

TEST_F(Screens, PressesAreIgnoredWhileAChangeOfScreensIsPending) {
  int pressed = 0;
  auto& button = engine::CreateObject("button").Add<engine::Button>();
  button.clicked.Add(button, [&] {
    ++pressed;
    Machine().PopState();
  });
  auto press = [&] { engine::Pointers::Send(button.Owner(), &engine::Submit::OnSubmit); };
  Machine().PushState<Map>();
  Machine().PushState<Shop>();
  After();
  press();
  // The first press requested a change, so this one must not reach the handler.
  press();
  EXPECT_EQ(pressed, 1);
  engine::Devices::Press(engine::Key::Escape);
  EXPECT_EQ(After(), "Shop:finish Map:unfreeze ");
  press();
  EXPECT_EQ(pressed, 2) << "the next screen listens again";
  After();
  Machine().PushState<Map>();
  // Without this, the pending push would make the button ignore the next press.
  Machine().Reset();
  press();
  EXPECT_EQ(pressed, 3) << "Reset lets buttons work again";
}

TEST_F(Screens, TheTopScreenDecidesIfTimeRunsAndTheMouseIsCaptured) {
  auto now = [] { return std::pair(engine::Clock::Scale(), engine::Input::MouseCaptured()); };
  const std::pair plays(1.0f, true), waits(0.0f, false);
  Machine().PushState<Map>();
  After();
  EXPECT_EQ(now(), plays);
  Machine().PushState<Shop>();
  After();
  EXPECT_EQ(now(), waits);
  Machine().PushState<Failing>();
  After();
  EXPECT_EQ(now(), waits);
  // One pop leads from the Shop back to the Map, since Failing left the stack when its start
  // threw.
  Machine().PopState();
  After();
  EXPECT_EQ(now(), plays);
  // Time stands still as long as at least one claim is held, so releasing the first changes
  // nothing.
  Common::Claim lesson(Machine().paused), other(Machine().paused);
  EXPECT_EQ(now(), waits) << "at once";
  After();
  lesson.Release();
  EXPECT_EQ(now(), waits);
  other.Release();
  EXPECT_EQ(now(), plays);
  engine::FindFirst<Map>()->caught = false;
  After();
  EXPECT_EQ(now(), std::pair(1.0f, false)) << "a screen can change its answer at any time";
  Machine().Reset();
  EXPECT_EQ(now(), waits);
}

TEST_F(Screens, AScreenThatFailsToStartReturnsToTheOneBelow) {
  Machine().PushState<Map>();
  After();
  Machine().PushState<Failing>();
  // FinishState is called even after a failed start, so it must cope with a screen that is only
  // half set up.
  EXPECT_EQ(After(), "Map:freeze Failing:finish Map:unfreeze ");
  Machine().PushState(engine::Type::Of<Manager>());
  EXPECT_EQ(After(), "") << "an unknown screen is no reason to hide the one below";

  Machine().safeState = engine::FindFirst<Shop>();
  Machine().SetState<Map>();
  // Both requests are carried out in turn in one frame. SetState leaves nothing below Failing, so
  // the machine falls back on safeState.
  Machine().SetState<Failing>();
  EXPECT_EQ(After(), "Map:finish Map:start Map:finish Failing:finish Shop:start ")
      << "the safe screen opens if no other is left";
}

TEST_F(Screens, NoScreenOpensAfterTheGameHasQuit) {
  Machine().PushState<Map>();
  engine::Loop::Quit();
  EXPECT_EQ(After(), "");
}

}  // namespace
