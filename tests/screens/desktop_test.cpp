// Tests of the desktop's options, and of what the game remembers after a restart.
#include "engine/canvas/text.h"
#include "engine/sound/mixer.h"
#include "guides/tutorial_states.h"
#include "options/global_settings.h"
#include "options/settings_fragment.h"
#include "screens/widgets/keyboard_key_fake_input.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;

struct Desktop : GameTest {};

float Gain() { return engine::Mixer::InUse()->Gain("Music"); }

TEST_F(Desktop, VolumeFullScreenAndHeldBlockAreRestoredAfterARestart) {
  EXPECT_EQ(Gain(), 1);
  States::OpenMenu("Settings");
  Pass(0.2);
  auto* options = engine::FindFirst<States::SettingsFragment>();
  ASSERT_TRUE(options);
  options->volumeSlider->Set(50);
  // The value is kept to be compared exactly after the restart; the bounds allow a curve that
  // isn't linear.
  const float half = Gain();
  EXPECT_LT(half, 0.7f);
  EXPECT_GT(half, 0.1f);
  options->volumeSlider->Set(0);
  EXPECT_EQ(Gain(), 0);
  // Back from zero, so that the restart has a level other than silence or full volume to restore.
  options->volumeSlider->Set(50);
  States::ReturnToPlay();
  Pass(0.5);
  Do("held 22");
  Do("hold F11 0.1");
  EXPECT_TRUE(GlobalSettings::fullScreen());

  Dunmarl::ExampleInventory::HeldBlock = 1;  // as in a new process
  CloseAndStart();
  EXPECT_EQ(Gain(), half);
  EXPECT_TRUE(GlobalSettings::fullScreen());
  // The static field was set to 1 before the restart, so 22 can come only from what was saved.
  EXPECT_EQ(Do("held"), "22");
  Do("hold F11 0.1");
  EXPECT_FALSE(GlobalSettings::fullScreen());
}

TEST_F(Desktop, TheKeysPageShowsTheCurrentKeysOfTheButtons) {
  auto* button = engine::FindObject("craftingButton");
  ASSERT_TRUE(button);
  // The key is changed before the page opens, so the page must show the current key and not a
  // fixed text.
  button->Get<KeyboardKeyFakeInput>()->ChangeKeyTo(engine::Key::N);
  auto& screens = Manager::Get<StateMachineManager>();
  screens.PushState<States::KeyboardTutorialState>();
  Pass(0.2);
  const auto& view = screens.GetStateInstance<States::KeyboardTutorialState>().connector()->Owner();
  std::set<std::string> labels;
  // Whole texts are compared, so an H inside a word doesn't count.
  for (const auto* text : view.GetAllInChildren<engine::Text>()) labels.insert(text->text);
  EXPECT_TRUE(labels.contains("B"));
  EXPECT_TRUE(labels.contains("N"));
  EXPECT_FALSE(labels.contains("H")) << "its button has another key now";
}
}  // namespace
