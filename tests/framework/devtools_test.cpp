/*
 * Exercises the developer tools the way a user would: it clicks panel buttons, taps the screen,
 * presses a key and lets frames pass, then checks labels, stored settings, pixels and log text.
 * The tests share a fixture that finds panel buttons by the text they currently show. Simulated
 * touches and key presses are followed by a frame before they are released, so that components get
 * to see both phases.
 */
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/text.h"
#include "engine/input/devices.h"
#include "engine/store/store.h"
#include "framework/devtools/dev_fragment.h"
#include "framework/devtools/developer_mode.h"
#include "framework/devtools/draw_line_2d.h"
#include "framework/devtools/movement_switch.h"
#include "framework/devtools/time_span_logger.h"
#include "framework/managers/managers_container.h"
#include "player/player.h"
#include "screens/play/frame_rate.h"
#include "tests/engine/drawing.h"

namespace {
using engine::Object;

struct DevTools : DrawingTest {
  static std::string Label(const engine::Button& button) {
    return button.Owner().GetInChildren<engine::Text>()->text;
  }
  // Matches the start of the label, because the current value follows the setting's name. A click
  // can change the wording, so keep the returned reference instead of searching again: "Fast Move"
  // no longer matches once the label reads "FastMove 3x".
  static engine::Button& Find(Object& panel, std::string_view label) {
    for (auto* button : panel.GetAllInChildren<engine::Button>())
      if (Label(*button).starts_with(label)) return *button;
    throw std::runtime_error("no such button");
  }
};

TEST_F(DevTools, ThePanelsButtonsChangeSettingsAndShowTheNewValues) {
  Object& canvas = engine::CreateObject("canvas");
  canvas.Add<engine::Canvas>();
  Object& player = engine::CreateObject("player");
  player.Add<Player>();
  Object& panel = *engine::Instantiate("widgets/dev-panel", &canvas);

  auto& move = Find(panel, "Fast Move");
  std::string seen = Label(move);
  // Four clicks go through 3x, 10x and 16x and back to 1x, so the last one shows that the values
  // wrap around.
  for (int i = 0; i < 4; ++i) {
    move.Click();
    seen += ", " + Label(move);
  }
  EXPECT_EQ(seen, "Fast Move 1x, FastMove 3x, FastMove 10x, FastMove 16x, FastMove 1x");

  auto& counter = Find(panel, "FPS counter");
  counter.Click();
  EXPECT_EQ(Label(counter), "FpsCounter ON");
  EXPECT_EQ(engine::Store::GetInt("debugFpsCounter"), 1);

  auto& colliders = Find(panel, "Enable Colliders");
  colliders.Click();
  // The first click switches the colliders off, which puts the player on the no-clip layer; the
  // second one restores the normal layer.
  EXPECT_EQ(player.Layer(), engine::Layer::NoClipMode);
  colliders.Click();
  EXPECT_EQ(player.Layer(), engine::Layer::IgnoreRaycast);
  EXPECT_EQ(Label(colliders), "Enable colliders ON");
}

TEST_F(DevTools, TheSecretTapsSwitchDeveloperModeOn) {
  auto& mode = engine::CreateObject("mode").Add<Common::Managers::DeveloperModeBehaviour>();
  auto tap = [&](bool right) {
    // Touches two pixels inside the left or right edge of the window.
    engine::Devices::Touch(0, {right ? engine::Window::Width() - 2 : 2, 10});
    Frame();
    engine::Devices::Lift(0);
    Frame();
  };
  const auto& secret = mode.leftRightTapCheatSequence;
  // The comparison flips only the last tap: a sequence of right, left, right would be entered as
  // right, left, left.
  for (std::size_t i = 0; i < secret.size(); ++i) tap(secret[i] != (i + 1 == secret.size()));
  EXPECT_FALSE(mode.isDeveloper()) << "the last tap was wrong";
  // The right sequence follows directly, so a failed attempt must not spoil the next one.
  for (bool right : secret) tap(right);
  EXPECT_TRUE(mode.isDeveloper());
}

TEST_F(DevTools, LinesAreDrawnOverTheCamerasPicture) {
  auto& drawing = camera->Owner().Add<DrawLine2D>();
  EXPECT_EQ(Picture()->Get(48, 32), (engine::Pixel{0, 0, 0, 255}));
  // The ends are fractions of the picture, so this red line runs from the centre to the middle of
  // the right edge. It crosses (48, 32) and leaves (16, 32) black.
  drawing.lines = {{{0.5f, 0.5f}, {1, 0.5f}, {1, 0, 0, 1}}};
  auto picture = Picture();
  EXPECT_EQ(picture->Get(48, 32), (engine::Pixel{255, 0, 0, 255}));
  EXPECT_EQ(picture->Get(16, 32), (engine::Pixel{0, 0, 0, 255}));
}
TEST_F(DevTools, TheFrameRateIsShownWhileTheGameRuns) {
  auto& label = engine::CreateObject("fps").Add<engine::Text>();
  label.Owner().Add<Common::Utils::FPSDisplay>().average = true;
  // Steps of 0.02 seconds give 20 ms per frame, which is 50 frames per second.
  engine::Loop::Run(5.1, 0.02);
  EXPECT_EQ(label.text, "20.0 ms (50 fps)avg fps: 50.00");
  engine::Clock::SetScale(0);
  Frame();
  EXPECT_EQ(label.text, "");
}

TEST_F(DevTools, NestedTimeMeasurementsAreLoggedSeparately) {
  using Common::TimeSpanLogger;
  TimeSpanLogger::Begin();
  Pass(62);
  TimeSpanLogger::Begin();
  // This quarter of a second counts for both measurements, since End closes the one begun last:
  // inner gets 250 ms, outer 62 s plus 250 ms. For outer only the first digit of the milliseconds
  // is compared.
  engine::Loop::Frame(0.25);
  TimeSpanLogger::End("inner");
  TimeSpanLogger::End("outer");
  EXPECT_NE(log.find("inner took 0m 0s 250ms"), std::string::npos) << log;
  EXPECT_NE(log.find("outer took 1m 2s 2"), std::string::npos) << log;
}

TEST_F(DevTools, TheChangeInHeapMemoryIsLogged) {
  Common::GCChangesLogger::Begin();
  Frame();
  // Must still be alive when End measures the heap, or the difference would not include its 1 MiB.
  std::vector<char> large(1 << 20);
  Common::GCChangesLogger::End("loading");
  EXPECT_NE(log.find("GCLogger: loading took 0m 0s 17ms"), std::string::npos) << log;
  auto difference = log.find("GCLogger: loading memory diff: ");
  ASSERT_NE(difference, std::string::npos);
#ifndef __SANITIZE_ADDRESS__  // the sanitizer's own heap isn't measured
  // 31 is the length of the searched text, so the number starts right behind it.
  EXPECT_GE(std::stoi(log.substr(difference + 31)), 1 << 20);
#endif
}

struct Legs : engine::Component, CharacterMotor {
  DESCRIBE(Legs, engine::Component)
  std::string set;
  // Assigns while the jump height appends, so the expected text appears only if the speed is set
  // first.
  void SetMaxSpeed(float speed) override { set = engine::Join(speed, " "); }
  void SetBaseJumpHeight(float height) override { set += engine::Join(height); }
};
TEST_F(DevTools, AKeyTogglesFastMovement) {
  auto& legs = engine::CreateObject("player").Add<Legs>();
  legs.Owner().Add<MovementSwitch>().motor = legs;
  for (const char* expected : {"15 1.5", "4 0.5"}) {
    engine::Devices::Press(engine::Key::R);
    Frame();
    engine::Devices::Release(engine::Key::R);
    Frame();
    EXPECT_EQ(legs.set, expected);
  }
}
}  // namespace
