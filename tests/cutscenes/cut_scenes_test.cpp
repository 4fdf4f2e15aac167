// Tests of cut-scenes in the running world, and of the return to the game.
#include "cutscenes/cut_scenes_manager.h"

#include "common/scene/camera_handle.h"
#include "cutscenes/cut_scene_player_base.h"
#include "engine/input/devices.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

// Runs scenes in the player's world. Add builds a scene from timed acts, AddFigure supplies the
// animator those acts look for, and ExpectThePlayerIsBack checks what a scene must restore. The
// members are set once the base class has started the world, so `eyes` is the player's own camera.
struct CutScenesTest : GameTest {
  CutScenesManager& scenes = Manager::Get<CutScenesManager>();
  engine::Ref<engine::Camera> eyes = CameraHandle::Main();
  int ended = 0;

  /// Adds a scene with one act for each duration, which triggers the animator `figure`. Returns the
  /// scene's index.
  int Add(const std::vector<float>& actTimes, const std::string& figure = "test figure") {
    auto& scene = engine::CreateObject("scene", &scenes.Owner());
    scene.Add<CutScene>();
    for (float seconds : actTimes) {
      auto& act = engine::CreateObject("act", &scene);
      act.Add<CutSceneAct>().actTime = seconds;
      // The act finds its animator by this key. With a key that no animator has, such as "nobody",
      // the act just lasts for its time.
      act.Add<CutScenePart>().settings = {{figure, "StartTrigger", ""}};
    }
    // The new scene is the last child, so its index is the number of scenes less one. The world's
    // own scenes come before it.
    return int(scenes.Owner().GetAllInChildren<CutScene>().size()) - 1;
  }
  engine::Object& AddFigure() {
    auto& figure = engine::CreateObject("figure");
    // Inactive while it is put together, so that the animator and its handler start with their
    // controller and key already set.
    figure.SetActive(false);
    // The trigger leads from any state to Play, which falls back to Rest when it is over. The
    // speed of Play depends on animationTime, so one clip can serve acts of different lengths.
    figure.Add<engine::Animator>().controller = engine::Controller::FromText(
        R"(<controller> <trigger name="StartTrigger"/> <float name="animationTime" value="1"/>
             <any> <to state="Play" when="StartTrigger"/> </any> <state name="Rest"/>
             <state name="Play" speedBy="animationTime"> <CutSceneTick/> <to state="Rest"/> </state>
           </controller>)",
        "test");
    figure.Add<AnimatorHandler>().key = "test figure";
    figure.SetActive(true);
    return figure;
  }
  void Listen() {
    scenes.onSceneEnded.Add([this] { ++ended; });
  }
  void ExpectThePlayerIsBack() {
    EXPECT_FALSE(scenes.IsPlaying());
    EXPECT_TRUE(States::IsPlaying());
    EXPECT_EQ(CameraHandle::Main(), eyes.Get());
    EXPECT_TRUE(eyes->Running());
    EXPECT_FALSE(engine::FindTagged("Player")->Get<Dunmarl::PlayerMovement>()->movementBlock);
    EXPECT_EQ(engine::Clock::Scale(), 1);
  }
};

// The checks lie on both sides of each change: the first act is still on at 9.5 seconds, the
// second at 10.3 and 13.8, and the scene is over at 14.6.
TEST_F(CutScenesTest, NextActStartsWhenTheAnimationHasFinished) {
  AddFigure();
  Listen();
  EXPECT_TRUE(scenes.StartScene(Add({10, 4})));
  Pass(9.5);
  EXPECT_EQ(scenes.CurrentActTime(), 10);
  EXPECT_TRUE(eyes->Running()) << "this scene has no camera of its own";
  Pass(0.8);
  EXPECT_EQ(scenes.CurrentActTime(), 4);
  Pass(3.5);
  EXPECT_EQ(ended, 0);
  Pass(0.8);
  EXPECT_EQ(ended, 1);
  ExpectThePlayerIsBack();
}

TEST_F(CutScenesTest, ActWithoutItsAnimatorEndsAfterItsTime) {
  Listen();
  EXPECT_TRUE(scenes.StartScene(Add({3}, "nobody")));
  Pass(2.5);
  EXPECT_TRUE(scenes.IsPlaying());
  Pass(2);
  EXPECT_EQ(ended, 1);
  ExpectThePlayerIsBack();
  // An animator that is destroyed during the act
  auto& figure = AddFigure();
  EXPECT_TRUE(scenes.StartScene(Add({3})));
  Pass(1);
  // Destroyed one second into a three-second act. The scene must still end, although no animation
  // can report that it has finished.
  engine::Destroy(&figure);
  Pass(3.5);
  ExpectThePlayerIsBack();
}

TEST_F(CutScenesTest, ASecondSceneIsRefusedAndTheFirstGoesOn) {
  const int first = Add({3}, "nobody"), second = Add({30}, "nobody");
  // Indices just outside the list, below and above, are refused.
  EXPECT_FALSE(scenes.StartScene(-1));
  EXPECT_FALSE(scenes.StartScene(second + 1));
  EXPECT_TRUE(scenes.StartScene(first));
  Pass(1);
  EXPECT_FALSE(scenes.StartScene(second));
  Pass(3.5);
  ExpectThePlayerIsBack();
  // If two scenes start in the same frame, the later one plays, and the camera is restored.
  EXPECT_TRUE(scenes.StartScene(second));
  // No frame passes between the two calls. The second scene lasts 30 seconds, so being back after
  // 4.5 proves that the first one, of 3 seconds, was played.
  EXPECT_TRUE(scenes.StartScene(first));
  Pass(4.5);
  ExpectThePlayerIsBack();
}

TEST_F(CutScenesTest, CallbackAtTheEndOfACutSceneCanStartTheNextOne) {
  const int scene = Add({2}, "nobody");
  // A callback is called for one ending and then dropped. If this one stayed, the second ending
  // would count twice and start a third scene. The listener added inside it must wait for the next
  // ending, so the count is 1 after the first.
  scenes.onSceneEnded.Add([&] {
    ++ended;
    EXPECT_TRUE(scenes.StartScene(scene));
    Listen();
  });
  scenes.StartScene(scene);
  Pass(3.5);
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(scenes.IsPlaying());
  Pass(3.5);
  EXPECT_EQ(ended, 2);
  ExpectThePlayerIsBack();
}

TEST_F(CutScenesTest, AnyKeyMouseButtonOrTouchEndsTheScene) {
  for (int input = 0; input < 3; ++input) {
    // Scene 0 belongs to the world and has a camera of its own, so the player's camera must stop
    // meanwhile.
    scenes.StartScene(0);
    Pass(1);
    EXPECT_TRUE(scenes.IsPlaying());
    EXPECT_FALSE(eyes->Running());
    EXPECT_TRUE(CameraHandle::Main()->Running());
    if (input == 0) engine::Devices::Press(engine::Key::X);
    if (input == 1) engine::Devices::Press(engine::MouseButton::Right);
    if (input == 2) engine::Devices::Touch(1, {300, 300});
    Pass(0.2);
    // Releases the three inputs whichever was used, so that the next round begins with nothing
    // held down.
    engine::Devices::Release(engine::Key::X);
    engine::Devices::Release(engine::MouseButton::Right);
    engine::Devices::Lift(1);
    Pass(0.1);
    ExpectThePlayerIsBack();
  }
}

// The menu stops the clock with a scale of 0. The scene needs it to run and sets it to 1, and its
// end must bring back the menu's 0, not the 1 of normal play.
TEST_F(CutScenesTest, MenuPausesTheWorldAgainAfterACutSceneThatInterruptedIt) {
  States::OpenMenu();
  Pass(0.3);
  scenes.StartScene(Add({2}, "nobody"));
  Pass(1);
  EXPECT_EQ(engine::Clock::Scale(), 1);
  Pass(3);
  EXPECT_FALSE(States::IsPlaying());
  EXPECT_EQ(engine::Clock::Scale(), 0);
}

TEST_F(CutScenesTest, AnotherScreenOrAnotherWorldEndsTheScene) {
  scenes.StartScene(0);
  Pass(1);
  States::OpenMenu();
  Pass(0.2);
  EXPECT_EQ(Do("screen"), "States.PauseState");
  Manager::Get<StateMachineManager>().PopState();
  Pass(12);
  ExpectThePlayerIsBack();

  scenes.StartScene(0);
  Pass(1);
  Enter(Worlds().AddNewUserWorld("Other"));
  Pass(0.5);
  // The new world has a new player, so the camera remembered from the old one can't be compared
  // any more.
  eyes = CameraHandle::Main();
  ExpectThePlayerIsBack();
}

TEST_F(CutScenesTest, IntroPlaysOnceInEachWorldAndOutroEveryTime) {
  // The argument chooses the outro when true and the intro when false.
  EXPECT_TRUE(scenes.StartIntroScene(false));
  Pass(0.2);
  scenes.End();
  Pass(0.2);
  EXPECT_FALSE(scenes.StartIntroScene(false));
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(scenes.StartIntroScene(true));
    Pass(0.2);
    scenes.End();
    Pass(0.2);
  }
  Enter(Worlds().AddNewUserWorld("Other"));
  EXPECT_TRUE(scenes.StartIntroScene(false));
}

TEST_F(CutScenesTest, UsingAnObjectStartsItsCutSceneAndShowsItsPictureAndParticles) {
  engine::Resources::Mount(TestFolder + "/cutscenes/content");
  engine::Instantiate("fireworks-scene", &scenes.Owner());
  engine::Object& statue = *engine::Instantiate("fireworks-statue");
  // The scene was added last, so the last index is its own. The statue needs this number before it
  // is used.
  statue.Get<CutScenePlayerBase>()->sceneNumber =
      int(scenes.Owner().GetAllInChildren<CutScene>().size()) - 1;
  const auto& poster = *statue.Find("poster")->Get<engine::Image>();
  const engine::Object& sparks = *statue.Find("sparks");
  // The picture shows at 1 second, the particles have replaced it at 3, and both are gone at 4.5.
  // The second round shows that the statue can be used again.
  for (int time = 0; time < 2; ++time) {
    statue.Get<CutScenePlayerBase>()->OnUse();
    Pass(1);
    EXPECT_EQ(scenes.CurrentCaller(), &statue);
    EXPECT_TRUE(poster.Enabled());
    EXPECT_EQ(poster.sprite, engine::Load<engine::Sprite>("widgets/icons/star"));
    EXPECT_FALSE(sparks.Active());
    Pass(2);
    EXPECT_FALSE(poster.Enabled());
    EXPECT_TRUE(sparks.Active());
    Pass(1.5);
    EXPECT_FALSE(sparks.Active());
    ExpectThePlayerIsBack();
  }
}

TEST_F(CutScenesTest, CutSceneThatFreezesThePlayerHidesHimAndStopsHisFall) {
  const int scene = Add({30}, "nobody");
  // Set on the scene just added, before it starts.
  scenes.Owner().GetAllInChildren<CutScene>().back()->freezePlayer = true;
  Do("go 0 90 0");
  Do("hold F 0.1");
  scenes.StartScene(scene);
  Pass(0.2);
  const engine::vec3 position = Player::get()->Feet();
  Pass(1);
  // High in the air, the player would drop far in a second if the scene didn't hold him. Once it
  // ends he must fall on, by more than 2 blocks.
  EXPECT_LT(glm::distance(Player::get()->Feet(), position), 0.01f);
  EXPECT_TRUE(Player::Figure()->hidden);
  scenes.End();
  Pass(1);
  ExpectThePlayerIsBack();
  EXPECT_FALSE(Player::Figure()->hidden);
  EXPECT_LT(Player::get()->Feet().y, position.y - 2);
}

TEST_F(CutScenesTest, CustomCutsceneMovesThePlayersCameraUntilItEnds) {
  auto& body = Player::get()->Movement();
  const engine::vec3 before = Player::get()->Feet();
  engine::Object& slide = engine::CreateObject("slide");
  // From here on the player's eyes follow this object, wherever the test moves it.
  // EndCustomCutscene must bring him back to where he stood.
  body.StartCustomCutscene(slide);
  slide.SetPosition(before + engine::vec3(3, 20, 0));
  Pass(0.2);
  EXPECT_LT(glm::distance(Player::get()->Eyes().Position(), slide.Position()), 0.1f);
  EXPECT_TRUE(body.inCutscene() && body.movementBlock);
  body.EndCustomCutscene();
  Pass(0.2);
  EXPECT_FALSE(body.inCutscene());
  EXPECT_LT(glm::distance(Player::get()->Feet(), before), 0.5f);
  ExpectThePlayerIsBack();
}

}  // namespace
