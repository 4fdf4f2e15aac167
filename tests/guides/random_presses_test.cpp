// Whatever opens over the world, and whatever the player presses then: he always gets back.
#include "common/scene/camera_handle.h"
#include "cutscenes/cut_scenes_manager.h"
#include "engine/input/devices.h"
#include "guides/generic_tutorial.h"
#include "player/movement/player_movement.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

struct Opening {
  const char* name;
  void (*open)();
};

template <class Screen>
void Open() {
  Manager::Get<StateMachineManager>().PushState<Screen>();
}

/// What is opened over and over while somebody presses anything. Whoever adds a thing that takes
/// the player's hands, eyes or light adds a line.
const Opening Openings[] = {
    {"a flight over the land", [] { Manager::Get<CutScenesManager>().StartScene(0); }},
    {"an outro", [] { Manager::Get<CutScenesManager>().StartIntroScene(true); }},
    {"the first steps", [] { engine::FindFirst<GenericTutorial>()->Owner().Send("Start"); }},
    {"pages", [] { Do("open States.MultiPageTutorialState"); }},
    {"all keys", [] { Do("open States.KeyboardTutorialState"); }},
    {"a hint", [] { Do("open States.DidYouKnowPopupState"); }},
};

struct RandomPressesTest : GameTest, testing::WithParamInterface<Opening> {
  void Tap(engine::Key key) {
    engine::Devices::Press(key);
    Play::Pass(0.1);
    engine::Devices::Release(key);
    Play::Pass(0.4);
  }
  /// As somebody would who wants to play on.
  void ReturnToPlay() {
    for (int i = 0; i < 60 && !States::IsPlaying(); ++i) {
      const std::string screen = Do("screen");
      if (screen == "States.TitleState" || screen == "States.LoadingState")
        Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
      Tap(i % 3 ? engine::Key::Escape : engine::Key::Enter);
    }
  }
};

TEST_P(RandomPressesTest, NeverLeaveThePlayerStuck) {
  constexpr int Rounds = 25, SecondsEach = 4;  // some six presses a second
  for (int round = 0; round < Rounds; ++round) {
    GetParam().open();
    Do(engine::Join("fumble ", SecondsEach, " ", round + 1));
    if (engine::Loop::Quitting()) return;  // he pressed that, too
    ReturnToPlay();
    ASSERT_TRUE(States::IsPlaying()) << "round " << round << " ends on " << Do("screen");
    Play::Pass(0.5);
    engine::Camera* camera = CameraHandle::Main();
    ASSERT_TRUE(camera && camera->Running()) << "round " << round;
    EXPECT_TRUE(camera->Owner().GetInParents<Dunmarl::PlayerMovement>()) << "round " << round;
    EXPECT_FALSE(engine::FindObject("Mask")) << "round " << round;
    EXPECT_EQ(engine::Clock::Scale(), 1) << "round " << round;
    const auto before = engine::FindTagged("Player")->Position();
    for (auto key : {engine::Key::W, engine::Key::S, engine::Key::Space}) {
      engine::Devices::Press(key);
      Play::Pass(0.3);
      engine::Devices::Release(key);
      if (engine::FindTagged("Player")->Position() != before) break;
    }
    EXPECT_NE(engine::FindTagged("Player")->Position(), before) << "round " << round;
  }
}

INSTANTIATE_TEST_SUITE_P(Over, RandomPressesTest, testing::ValuesIn(Openings),
                         [](const auto& info) {
                           std::string name = info.param.name;
                           std::ranges::replace(name, ' ', '_');
                           return name;
                         });

}  // namespace
