// Tests of the start of the game, from the first scene over the title screen into the world, and of
// the saving there.
#include "common/core/calendar.h"
#include "engine/core/scene.h"
#include "engine/input/devices.h"
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "framework/game_setup.h"
#include "options/global_settings.h"
#include "play/gameplay_state.h"
#include "ports/savers.h"
#include "screens/loading/loading_state.h"
#include "screens/play/auto_saving.h"
#include "screens/title/title_state.h"
#include "tests/worlds/play.h"

namespace {
using namespace States;
using Common::Managers::AutoSavingManager;
using Common::Managers::BlocksSaver;
using Common::Managers::GameCallbacksManager;
using Common::Managers::IGameCallbacksListener;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Common::Managers::WorldSettingsSaver;

// Boots the real first scene with its managers. After the short pass the loading screen is on top,
// and the tests go on from there.
struct Start : Play::StoreTest {
  Start() {
    engine::Resources::MountContent();
    engine::Scenes::LoadNow("Boot");
    Pass(0.1);
  }
  StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }
  template <class T>
  bool IsOnTop() {
    return Screens().IsCurrentStateA<T>();
  }
};

TEST_F(Start, TheTitleScreenOpensAfterLoadingAndItsButtonLoadsTheWorld) {
  EXPECT_TRUE(IsOnTop<LoadingState>());
  EXPECT_EQ(engine::FindObject("Start"), nullptr) << "the first scene's object is destroyed";
  // The loading screen stays for about three seconds.
  Pass(3.1);
  EXPECT_TRUE(IsOnTop<TitleState>());
  // Game time stands still on the title screen.
  EXPECT_EQ(engine::Clock::Scale(), 0);
  engine::RunCommand("press startButton");
  EXPECT_TRUE(IsOnTop<LoadLevelState>());
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

TEST_F(Start, TheTitleScreenOffersTheOtherEditions) {
  Pass(3.1);
  ASSERT_TRUE(IsOnTop<TitleState>());
  // The button only sets this flag and makes the loop quit, so both are checked.
  EXPECT_FALSE(NextEdition());
  engine::RunCommand("press left/edition");
  EXPECT_TRUE(NextEdition());
  EXPECT_TRUE(engine::Loop::Quitting());
}

TEST_F(Start, TheLoadingScreenCallsEachGivenCallbackOnce) {
  int started = 0, finished = 0;
  auto custom = std::make_shared<LoadLevelCustomStartParameter>();
  custom->startLoading = [&] { ++started; };
  // Becomes true as soon as loading has started and stays so, which would reveal a callback that
  // is repeated every frame.
  custom->isLoaded = [&] { return started > 0; };
  custom->onLoadAction = [&] { ++finished; };
  Screens().SetState<LoadLevelState>(custom);
  Pass(2);
  // The screen is shown for more than two seconds before it starts the loading.
  EXPECT_EQ(started, 0);
  Pass(1);
  EXPECT_EQ(started, 1);
  EXPECT_EQ(finished, 1) << "called once, although isLoaded stays true";

  // With this parameter no callbacks are involved: the screen just goes on to the state of the
  // given type.
  Screens().SetState<LoadLevelState>(
      std::make_shared<LoadLevelOnlyStateStartParameter>(engine::Type::Of<TitleState>()));
  Pass(2.3);
  EXPECT_TRUE(IsOnTop<TitleState>());
}

TEST_F(Start, TheLoadingScreenShowsTheTextAndProgressThatItIsGiven) {
  Screens().PushState<EmptyLoadingState>(
      std::make_shared<LoadingStartParameter>("Changing", "Changing worlds"));
  Pass(0.1);
  auto& screen = Screens().GetStateInstance<EmptyLoadingState>();
  // The screen shows the translation of the given text, not the text itself.
  EXPECT_EQ(screen.connector()->subtitle->text, "正在切换世界");
  screen.UpdateProgressState("Half", 0.5f);
  EXPECT_EQ(screen.connector()->progressBar->fillAmount, 0.5f);
  Screens().PopState();
  Pass(0.1);
  Screens().PushState<EmptyLoadingState>();
  Pass(0.1);
  // Less than half a second has passed since the boot, so its loading screen still lies below and
  // is on top again.
  EXPECT_TRUE(IsOnTop<LoadingState>()) << "it can't start without a parameter";
}

std::string calls;
// Writes each call to the shared string. The listener named "bad" throws after it has been noted,
// and "a" registers another listener in the middle of a round, so the list changes while it is
// being walked through.
class Listener : public engine::Component, public IGameCallbacksListener {
 public:
  std::string name;
  DESCRIBE(Listener, engine::Component, name)
  void OnGameSavedFrequent() override { Hear("save"); }
  void OnGameplayStarted() override {
    Hear("start");
    if (name != "a") return;
    auto& late = Owner().Add<Listener>();
    late.name = "late";
    Manager::Get<GameCallbacksManager>().RegisterListener(late);
  }

 private:
  void Hear(const std::string& what) {
    calls += name + ":" + what + " ";
    if (name == "bad") throw std::runtime_error("bad listener");
  }
};

TEST_F(Start, EveryListenerIsCalledEvenIfAnotherOneThrows) {
  auto& callbacks = Manager::Get<GameCallbacksManager>();
  // Isn't registered anywhere in this test, yet FrequentSave must reach it.
  struct : WorldSettingsSaver {
    void SaveWorldSettings() override { saved = true; }
    bool saved = false;
  } settings;
  std::vector<Listener*> listeners;
  for (const char* name : {"bad", "a", "gone", "b"}) {
    listeners.push_back(&engine::CreateObject(name).Add<Listener>());
    listeners.back()->name = name;
    callbacks.RegisterListener(*listeners.back());
  }
  // Destroyed without being unregistered, so the callbacks have to skip it themselves.
  engine::Destroy(&listeners[2]->Owner());
  calls.clear();
  callbacks.GameplayStarted();
  // The listener added during the round is still called in it, at the end.
  EXPECT_EQ(calls, "bad:start a:start b:start late:start ");
  calls.clear();
  // "late" sits on the same object as "a" but stays registered, since only the given component is
  // removed.
  callbacks.UnregisterObject(*listeners[1]);
  callbacks.FrequentSave();
  EXPECT_EQ(calls, "bad:save b:save late:save ");
  EXPECT_TRUE(settings.saved);
}

/// Records what is saved, and at which second.
struct Saving : Start, BlocksSaver, WorldSettingsSaver {
  Saving() {
    // These values are stored before the switch, so that GameplayState finds them when it starts.
    engine::Store::Set("hasShownClothsChanging", 1);
    engine::Store::Set("hasShownMultiPageTutorial", 1);
    engine::Store::Set("DRLastShown", static_cast<int>(Today()));
    Screens().SetState<GameplayState>();
    Pass(0.1);
  }
  void SaveWorld() override { Note("world"); }
  void SaveWorldInstant() override { Note("world at once"); }
  void SaveWorldSettings() override { Note("settings"); }
  void Note(const std::string& what) {
    // The cast drops fractions: a save at 299.75 seconds is noted as 299.
    saved += engine::Join(static_cast<int>(engine::Clock::Time()), ":", what, " ");
  }
  std::string saved;
};

TEST_F(Saving, HappensRegularlyInTheWorldButNotInMenus) {
  engine::Loop::Run(300, 0.25);
  // Settings are saved every 120 seconds, and the world, together with the settings, after about
  // 300. That save doesn't restart the shorter interval, as the next one at 360 shows.
  EXPECT_EQ(saved, "120:settings 240:settings 299:world 299:settings ");
  Screens().PushState<LoadLevelState>(
      std::make_shared<LoadLevelCustomStartParameter>());  // never finishes loading
  Pass(0.1);
  engine::Loop::Run(100, 0.25);
  EXPECT_EQ(saved, "120:settings 240:settings 299:world 299:settings ") << "not in a menu";
  Screens().PopState();
  // The clock stood still in the menu, so these 120 seconds run from about 300 to 420 and contain
  // the save at 360.
  engine::Loop::Run(120, 0.25);
  EXPECT_TRUE(saved.ends_with("299:settings 360:settings ")) << "but after it: " << saved;
}

TEST_F(Saving, HappensWhenTheGameIsClosed) {
  Screens().PushState<LoadLevelState>(std::make_shared<LoadLevelCustomStartParameter>());
  Pass(0.1);
  engine::Loop::Quit();
  // Closing uses the instant variant of saving the world, and the settings follow. The time is
  // still 0 because the menu opened right after the start.
  EXPECT_EQ(saved, "0:world at once 0:settings ") << "from a menu, too";
  EXPECT_TRUE(Manager::Contains<AutoSavingManager>())
      << "other components may need the managers to save";
}

}  // namespace
