// Presses random keys and buttons in every screen, vehicle and cut-scene. The player must always be
// able to return to play.
#include <random>

#include "common/scene/camera_handle.h"
#include "cooking/cooking_manager.h"
#include "cutscenes/cut_scenes_manager.h"
#include "engine/canvas/pointer.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/input/input.h"
#include "guides/generic_tutorial.h"
#include "player/movement/player_controller.h"
#include "player/movement/player_movement.h"
#include "quests/adventure/adventure_quest_manager.h"
#include "screens/loading/loading_state.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

struct Opening {
  const char* name;
  void (*open)();
};

/// Everything that takes the player's controls, camera or screen. The test opens each in turn and
/// then presses random keys. Add a line for each new feature of this kind.
const Opening Openings[] = {
    {"a flight over the land", [] { Manager::Get<CutScenesManager>().StartScene(0); }},
    {"an outro", [] { Manager::Get<CutScenesManager>().StartIntroScene(true); }},
    {"a talk", [] { Manager::Get<AdventureQuestManager>().OnPlayerInteraction(0); }},
    {"another talk", [] { Manager::Get<AdventureQuestManager>().OnPlayerInteraction(1); }},
    {"today's gift", [] { Do("open States.DailyRewardsState"); }},
    {"the first steps", [] { engine::FindFirst<GenericTutorial>()->Owner().Send("Start"); }},
    {"pages", [] { Do("open States.MultiPageTutorialState"); }},
    {"all keys", [] { Do("open States.KeyboardTutorialState"); }},
    {"a hint", [] { Do("open States.DidYouKnowPopupState"); }},
    {"the menu", [] { States::OpenMenu(); }},
    {"things to make", [] { States::OpenMenu("Crafting"); }},
    {"plans", [] { States::OpenMenu("Plans"); }},
    {"a plan to place", [] { Do("plan Cottage"); }},
    {"a pack", [] { Do("open States.StarterPackState"); }},
    {"the shop", [] { Do("shop"); }},
    {"a car", [] { Do("drive vehicles/Car/Car"); }},
    {"a boat", [] { Do("drive vehicles/SailingBoat/SailingBoat"); }},
    {"a plane", [] { Do("drive vehicles/Plane/Plane"); }},
    {"a helicopter", [] { Do("drive vehicles/Helicopter/Helicopter"); }},
    {"a train", [] { Do("drive vehicles/rails/Locomotive"); }},
    {"a day in the kitchen",
     [] {
       Manager::Get<Cooking::CookingManager>().GoToCooking();
       for (int i = 0; i < 100 && Do("screen") != "States.CookingBeforeStageState"; ++i)
         Play::Pass(0.1);
       EXPECT_EQ(Do("press start"), "");
     }},
};

/// --gtest_random_seed=NUMBER changes the presses.
struct RandomPressesTest : GameTest {
  RandomPressesTest() {
    for (const char* wealth : {"coins 5000", "tickets 50", "have Wood 500", "have Stone 500"})
      Do(wealth);
  }
  ~RandomPressesTest() override { engine::Log::StopListening(errors); }

  std::mt19937 random{7u + GTEST_FLAG_GET(random_seed)};
  const int errors = engine::Log::Listen([](engine::LogLevel level, const std::string& line) {
    if (level != engine::LogLevel::Log && level != engine::LogLevel::Warning) ADD_FAILURE() << line;
  });

  int Below(std::size_t end) { return static_cast<int>(random() % end); }

  /// Presses a useful key, any other key, a mouse button, or a point of the screen with a finger.
  void PressSomething() {
    using namespace engine;
    constexpr Key Useful[] = {Key::Escape, Key::Enter, Key::Space, Key::B,
                              Key::E,      Key::W,     Key::Left,  Key::Right};
    const int what = Below(10);
    if (what < 6) {
      Tap(what < 4 ? Useful[Below(std::size(Useful))]
                   : NamedValues(Key())[Below(EnumeratorsOfKey.size())].value);
    } else {
      const bool mouse = what < 8;
      const vec2 pixel =
          mouse ? Input::MousePosition() : vec2(Below(Window::Width()), Below(Window::Height()));
      const Object* pressed = Pointers::At(pixel);
      if (pressed && pressed->Name() == "quitButton") return;  // it would end the game
      const auto button = static_cast<MouseButton>(Below(3));
      mouse ? Devices::Press(button) : Devices::Touch(what - 8, pixel);
      Play::Pass(0.05);
      mouse ? Devices::Release(button) : Devices::Lift(what - 8);
    }
    Play::Pass(0.05);
  }
  static void Tap(engine::Key key) {
    engine::Devices::Press(key);
    Play::Pass(0.05);
    engine::Devices::Release(key);
  }

  /// Returns to play as a player would: by Escape, and by Enter for popups that ask a question.
  void ReturnToPlay() {
    auto& screens = Manager::Get<StateMachineManager>();
    for (int i = 0; i < 60 && !States::IsPlaying(); ++i) {
      if (screens.IsCurrentStateA(*engine::Type::Find("States.TitleState")))
        screens.SetState<States::LoadLevelState>();
      // Escape and Enter open and close the pause of a day in the kitchen; a button ends the day.
      if (Do("screen") == "States.CookingPauseState") {
        for (const char* press : {"press leave", "press rightButton"}) {
          EXPECT_EQ(Do(press), "");
          Play::Pass(0.3);
        }
      }
      Tap(Below(3) ? engine::Key::Escape : engine::Key::Enter);
      Play::Pass(0.3);
    }
  }
  /// Removes the blocks around the player, because random presses may have walled him in.
  static void DigFree() {
    const auto corner = glm::round(engine::FindTagged("Player")->Position()) - 1.0f;
    Do(engine::Join("dig ", corner.x, " ", corner.y, " ", corner.z, " 3 3 3"));
    Play::Pass(1);  // the colliders are updated a moment later
  }
  static bool PlayerCanMove() {
    const auto& player = *engine::FindTagged("Player");
    const auto before = player.Position();
    for (auto key : {engine::Key::W, engine::Key::S, engine::Key::Space}) {
      engine::Devices::Press(key);
      Play::Pass(0.2);
      engine::Devices::Release(key);
      if (player.Position() != before) return true;
    }
    return false;
  }
};

TEST_F(RandomPressesTest, ThePlayerCanAlwaysReturnToPlay) {
  constexpr int Rounds = 60, Presses = 40;
  for (int round = 0; round < Rounds; ++round) {
    const Opening& opening = Openings[round % std::size(Openings)];
    SCOPED_TRACE(engine::Join("round ", round, ", ", opening.name));
    opening.open();
    Play::Pass(0.6 * Below(3));
    for (int i = 0; i < Presses && States::IsWorldOpen(); ++i) PressSomething();
    ASSERT_FALSE(engine::Loop::Quitting());
    Play::Pass(0.1);  // the last press may lead to the title
    ReturnToPlay();
    ASSERT_TRUE(States::IsPlaying()) << "ends on " << Do("screen");
    if (auto* player = engine::FindFirst<PlayerController>(); player && player->isInVehicle())
      player->LeaveVehicle();
    Play::Pass(0.1);
    engine::Camera* camera = CameraHandle::Main();
    ASSERT_TRUE(camera && camera->Running());
    EXPECT_TRUE(camera->Owner().GetInParents<Dunmarl::PlayerMovement>());
    EXPECT_FALSE(engine::FindObject("Mask"));
    EXPECT_EQ(engine::Clock::Scale(), 1);
    EXPECT_TRUE(PlayerCanMove() || (DigFree(), PlayerCanMove()));
  }
}

}  // namespace
