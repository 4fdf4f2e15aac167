// Tests of the pause menu in the whole game.
#include "options/global_settings.h"
#include "screens/pause/pause_state.h"

#include "common/scene/camera_handle.h"
#include "options/settings_fragment.h"
#include "play/modes_fragment.h"
#include "sky/sun_controller.h"
#include "tests/worlds/play.h"
#include "voxel/core/engine.h"
#include "voxel/stream/far_land.h"

namespace {
using namespace Play;
using States::PauseState;
using States::SettingsFragment;
using TimeOfDay = GlobalSettings::TimeOfDay;

// The constructor already opens the menu, so a test begins inside it. Tests that need a fresh menu
// call Close and then Open.
struct PauseMenu : EngineTest {
  PauseMenu() {
    Start();
    Open();
  }
  void Open() {
    auto parameter = std::make_shared<States::PauseStateStartParameter>();
    parameter->allowTimeChange = true;
    Manager::Get<StateMachineManager>().PushState<PauseState>(parameter);
    Pass(0.1);
  }
  // Leaves through the menu's own OnReturn instead of popping the state, so the test takes the
  // menu's path for closing.
  void Close() {
    Menu().OnReturn();
    Pass(0.1);
  }
  static PauseState& Menu() {
    return Manager::Get<StateMachineManager>().GetStateInstance<PauseState>();
  }
  // A missing tab ends this helper but not the test, which then goes on with the panel shown
  // before.
  static void Choose(const std::string& panel) {
    ASSERT_TRUE(Menu().connector()->FindTab(panel)) << panel;
    Menu().OnFragmentButton(panel);
  }
  // Switches the menu to the settings panel on each call, so it also changes what is shown. The
  // reference must not be used after Close, because the panel is destroyed with the menu.
  static SettingsFragment& Options() {
    Choose("settings");
    return *Menu().getCurrentFragment()->instance->Get<SettingsFragment>();
  }
};

TEST_F(PauseMenu, KeepsItsPanelsUntilItCloses) {
  // The Ref turns false when its object is destroyed. That makes the last check possible, where a
  // plain reference would dangle.
  engine::Ref<SettingsFragment> options = Options();
  options->fovSlider->Set(90);
  Choose("modes");
  EXPECT_FALSE(options->Owner().Active());
  // The same address and the kept value of 90 show that changing tabs just deactivates a panel and
  // does not build it again.
  EXPECT_EQ(&Options(), options.Get());
  EXPECT_TRUE(options->Owner().Active());
  EXPECT_EQ(options->fovSlider->value, 90);
  Close();
  EXPECT_FALSE(options);
}

TEST_F(PauseMenu, OpensNoHiddenOrMissingPanel) {
  for (const auto* tab : Menu().connector()->tabs())
    EXPECT_TRUE(engine::Load<engine::Template>(tab->panel)) << tab->panel;
  // The three spellings are deliberate: a panel is found whatever the case of its name.
  Menu().EnableByName("MODES", false);
  EXPECT_FALSE(Menu().connector()->FindTab("Modes")->Owner().Active());
  // A press on the hidden tab must be ignored, which leaves the panel that was open before.
  Menu().OnFragmentButton("Modes");
  EXPECT_EQ(Menu().getCurrentFragment()->Owner().Name(), "Blocks");
  Menu().EnableByName("no such panel", false);
  Close();
  // An unknown default must fall back to some existing panel. This time the menu is pushed without
  // a parameter.
  Menu().defaultCategoryToOpen = "no such panel";
  Manager::Get<StateMachineManager>().PushState<PauseState>();
  Pass(0.1);
  ASSERT_TRUE(Menu().getCurrentFragment()) << "a menu never opens empty";
  EXPECT_TRUE(Menu().getCurrentFragment()->instance);
}

TEST_F(PauseMenu, StoresTheOptionsWhenItCloses) {
  SettingsFragment& options = Options();
  options.fovSlider->Set(85);
  options.viewDistanceSlider->Set(160);
  options.sensitivitySlider->Set(1.52f);
  EXPECT_NE(options.sensitivityText->Owner().Get<engine::Text>()->text.find("1.5"),
            std::string::npos);
  // Moving the slider changes nothing stored until the menu closes. The old value of 70 proves
  // that the 85 below comes from Close.
  EXPECT_EQ(GlobalSettings::fovLevel(), 70) << "not yet";
  Close();
  EXPECT_EQ(GlobalSettings::fovLevel(), 85);
  EXPECT_EQ(CameraHandle::Main()->fieldOfView, 85);
  EXPECT_EQ(Dunmarl::FarLand::ViewDistance, 160);

  Open();
  Options().fovSlider->Set(60);
  // Quitting skips OnReturn, so the options have to be stored on this path as well.
  engine::Loop::Quit();
  EXPECT_EQ(GlobalSettings::fovLevel(), 60) << "the window was closed over the menu";
}

TEST_F(PauseMenu, ChangesTheTimeOfDayOnlyIfThePlayerMovedItsSlider) {
  auto& sun = *engine::FindTagged("Sun")->Get<SunController>();
  // At 0.6 of a day it is 14:24, between the slider's steps, and the slider shows MIDDAY. Were
  // that written back on closing, the sun would jump, so an untouched slider must leave 0.6 alone.
  sun.SetCurrentTimeOfDay(0.6f);
  EXPECT_EQ(Options().timeOfDaySlider->value, static_cast<float>(TimeOfDay::MIDDAY));
  Close();
  EXPECT_NEAR(sun.currentTimeOfDay(), 0.6f, 0.01f);
  Open();
  Options().timeOfDaySlider->Set(static_cast<float>(TimeOfDay::MORNING));
  Close();
  // MORNING is a quarter of the day, 6 o'clock. The tolerance allows for the time that passes
  // while the frames run.
  EXPECT_NEAR(sun.currentTimeOfDay(), 0.25f, 0.01f);
}

TEST_F(PauseMenu, ItsResetButtonReturnsThePlayerToTheStart) {
  engine::Object& player = *engine::FindTagged("Player");
  Do("go 30 60 30");
  // The world is saved with the player away from the start, and the player then moves on by one
  // block. The button must lead to the start position, not to either of these places.
  Do("world save");
  Do("go 31 60 30");
  Common::Managers::Manager::Get<Common::Managers::GameCallbacksManager>().KeepMoment();
  Choose("modes");
  Menu().getCurrentFragment()->instance->Get<States::ModesFragment>()->resetPosition->Click();
  Pass(0.1);
  EXPECT_TRUE(States::IsPlaying());
  // The player may settle a little after the move, so the place is compared with a margin of 5 and
  // not exactly.
  EXPECT_LT(glm::distance(player.Position(), Dunmarl::Engine::EngineInstance->startPlayerPosition),
            5);
}

}  // namespace
