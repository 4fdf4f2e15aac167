/*
 * Drives the play screen's HUD with simulated fingers and mouse movements and checks the buttons,
 * the sticks and the view. Input goes through Devices and takes effect when a frame runs, so the
 * tests follow each change of input with Frame, Pass or Loop::Frame before they read a result. The
 * Hands fixture builds the HUD on a canvas and a bare player whose child carries the mouse look.
 * Sideways turns show up as the player's yaw and vertical ones as the pitch of that child, which
 * Yaw and Height turn into degrees.
 */
#include "engine/input/input.h"
#include "engine/canvas/canvas.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "options/global_settings.h"
#include "player/input/mouse_look_controller.h"
#include "player/input/player_analog_input.h"
#include "player/input/player_input_info.h"
#include "player/input/universal_analog_input.h"
#include "screens/play/gameplay_state_connector.h"
#include "tests/engine/fixture.h"

namespace {
using namespace engine;

/// The HUD, with simulated mouse and finger input.
struct Hands : EngineTest {
  Hands() {
    Resources::MountContent();
    Window::SetSize(1280, 720);
    Object& canvas = CreateObject("Canvas");
    canvas.Add<Canvas>();
    view = Instantiate("UI/Gameplay", &canvas)->Get<States::GameplayStateConnector>();
    view->SetButtonAvaibility(GameplayActionButton::JUMP_BUTTON, true);
    view->SetButtonAvaibility(GameplayActionButton::FALL_BUTTON, true);
    view->moveArrowsAnalog->Owner().SetActive(false);
    view->loadingInjector->Owner().SetActive(false);
    look = CreateObject("eyes", &player).Add<GameUI::MouseLookController>();
    look->SetConnector(*view);
    Frame();
  }
  /// Shows the touch controls, which appear with the first touch.
  void TapOnce() {
    // The finger comes down where there is no button, so showing the controls presses nothing. It
    // must stay down for a frame before it is lifted.
    Devices::Touch(1, Free());
    Frame();
    Devices::Lift(1);
    Pass(0.1);
  }
  /// A point of the screen without buttons, where a finger turns the view.
  static vec2 Free() { return {Window::Width() * 0.5f, Window::Height() * 0.7f}; }
  vec2 Middle(const Component* widget) const {
    return widget->Owner().GetOrAdd<Area>().OnScreen().Center();
  }
  // The remainder brings the angle into -180 to 180, so a turn to the left reads as negative: 350
  // becomes -10.
  float Yaw() const { return std::remainder(player.Angles().y, 360.0f); }
  // The arcsine can't tell a view that tipped over the zenith from one below it, which is why the
  // pitch test also looks at the up vector.
  float Height() const { return glm::degrees(std::asin(look->Owner().Forward().y)); }

  // Member initialisers run before the constructor's body, so the player already exists when the
  // body attaches the eyes to it.
  Object& player = CreateObject("player");
  Ref<States::GameplayStateConnector> view;
  Ref<GameUI::MouseLookController> look;
};

TEST_F(Hands, ActionButtonsDontOverlapInAnyWindowSize) {
  using enum GameplayActionButton;
  const auto offers = {USE_BUTTON, ROTATE_BUTTON, MOUNT_BUTTON, FIX_BUTTON, FISHING_BUTTON};
  for (auto button : offers) view->SetButtonAvaibility(button, true);
  for (auto button : {DIG_BUTTON, ADD_BUTTON}) view->SetButtonAvaibility(button, true);
  auto overlap = [](const Object& a, const Object& b) {
    return !a.Get<Area>()->OnScreen().GetOverlappingRect(b.Get<Area>()->OnScreen()).Empty();
  };
  for (glm::ivec2 size : {glm::ivec2(1280, 720), {800, 450}, {1024, 768}, {720, 1280}})
    for (bool touch : {false, true}) {
      SCOPED_TRACE(Join(size.x, "x", size.y, touch ? " with fingers" : " with keys"));
      Window::SetSize(size.x, size.y);
      // The mouse movement brings back the display for keys. Without it, the controls shown by the
      // taps for one window size would still be there for the next.
      touch ? TapOnce() : Devices::TurnMouse({1, 0});
      Pass(0.1);
      std::vector<const Object*> others{view->Owner().Find("blocksButton")};
      if (touch)
        for (const char* name : {"analog", "jumpButton", "digButton", "addButton"})
          others.push_back(view->Owner().Find(name));
      const Rect window{vec2(0), vec2(size)};
      for (auto offer : offers) {
        const Object& button = view->Get(offer).Owner();
        const Rect place = button.Get<Area>()->OnScreen();
        // The part of a button that lies inside the window equals the whole button only if nothing
        // sticks out.
        EXPECT_EQ(place.GetOverlappingRect(window), place) << button.Name();
        for (const Object* other : others)
          EXPECT_FALSE(overlap(button, *other)) << button.Name() << " and " << other->Name();
      }
    }
}

TEST_F(Hands, TheMouseTurnsTheViewEquallyAtAnyFrameRate) {
  Input::CaptureMouse(true);
  Frame();
  EXPECT_EQ(Yaw(), 0) << "capturing the mouse doesn't turn the view";
  Devices::TurnMouse({600, 300});
  Loop::Frame(0.1);
  float yaw = Yaw(), height = Height();
  EXPECT_GT(yaw, 5) << "the view turns to the right";
  EXPECT_GT(height, 2) << "the view turns up";
  // The single long frame is undone in 60 short ones: 60 times (-10, -5) is (-600, -300). The view
  // comes back to zero only if the frame's length has no influence on the angle.
  for (int i = 0; i < 60; ++i) {
    Devices::TurnMouse({-10, -5});
    Loop::Frame(0.005);
  }
  EXPECT_NEAR(Yaw(), 0, 0.01f);
  EXPECT_NEAR(Height(), 0, 0.01f);
  GlobalSettings::SetSensitivity(2);
  // The view is at zero again, so the same movement at sensitivity 2 can be compared directly with
  // the first angles.
  Devices::TurnMouse({600, 300});
  Frame();
  EXPECT_NEAR(Yaw(), 2 * yaw, 0.01f);
  EXPECT_NEAR(Height(), 2 * height, 0.01f);
}

TEST_F(Hands, TheViewPitchIsLimitedTo89Degrees) {
  Input::CaptureMouse(true);
  Frame();
  for (float direction : {1.0f, -1.0f}) {
    // The movement is far beyond the limit both ways. Its sideways part has the same sign in both
    // rounds and adds up, which the last check relies on.
    Devices::TurnMouse({600, direction * 20000});
    Frame();
    EXPECT_NEAR(Height(), direction * 89, 0.5f);
    EXPECT_GT(look->Owner().Up().y, 0) << "the view isn't upside down";
  }
  EXPECT_GT(Yaw(), 10) << "the sideways movement still counts";
}

TEST_F(Hands, ThreeFingersWalkLookAndJumpAtTheSameTime) {
  Gameplay::UniversalAnalogInput stick(*view->analog, *view->analogButton);
  TapOnce();
  vec2 base = Middle(view->analog), free = Free();
  Devices::Touch(1, base);
  Devices::Touch(2, free);
  Devices::Touch(3, Middle(view->jumpButton));
  Frame();
  // The stick is read once while the finger still rests on its middle, before the drag begins.
  stick.CalculatePosition();
  Devices::Touch(1, base + vec2(0, 500));
  Devices::Touch(2, free + vec2(200, 0));
  Frame();
  // A drag of 500 pixels gives a deflection of length 1, with up as positive y.
  EXPECT_NEAR(glm::distance(stick.CalculatePosition(), vec2(0, 1)), 0, 1e-4f);
  EXPECT_GT(Yaw(), 1);
  EXPECT_TRUE(view->jumpButton->pressed());

  Devices::Touch(3, Middle(view->fallButton));
  Frame();
  EXPECT_FALSE(view->jumpButton->pressed()) << "the finger slid to the next button";
  EXPECT_TRUE(view->fallButton->pressed());

  float yaw = Yaw();
  // Losing the focus must drop the three fingers, although none of them was lifted.
  Devices::Focus(false);
  Frame();
  Devices::Focus(true);
  Devices::TurnMouse({50, 50});
  Frame();
  EXPECT_EQ(stick.CalculatePosition(), vec2(0));
  EXPECT_FALSE(view->fallButton->pressed());
  EXPECT_FALSE(view->rotateButton->pressed());
  EXPECT_EQ(Yaw(), yaw);
}

TEST_F(Hands, AHeldStickTurnsTheViewAtAConstantSpeed) {
  TapOnce();
  auto& turning = player.Add<Gameplay::PlayerAnalogInput>();
  turning.SetAnalog(*view->analog, *view->analogButton);
  turning.isActive = true;
  vec2 base = Middle(view->analog);
  Devices::Touch(1, base);
  Frame();
  // A tenth of the window's width is 128 pixels at 1280. Half a second at 90 degrees a second
  // gives the 45 degrees below.
  Devices::Touch(1, base + vec2(Window::Width() * 0.1f, 0));
  Pass(0.5);
  EXPECT_NEAR(Yaw(), 45, 2) << "90 degrees a second for a tenth of the screen";
  Devices::Lift(1);
  Frame();
  EXPECT_FALSE(turning.IsTouching());
  EXPECT_EQ(view->analog->gaugeOffset(), vec2(0));
}

TEST_F(Hands, DraggingTheAttackButtonTurnsTheViewWhileItShoots) {
  TapOnce();
  auto& aiming = player.Add<Gameplay::PlayerAnalogInput>();
  aiming.SetAnalog(*view->survivalAnalog, *view->attackButton);
  aiming.isActive = true;
  view->SetButtonAvaibility(GameplayActionButton::ATTACK_BUTTON, true);
  Pass(0.1);
  const vec2 button = Middle(view->attackButton);
  Devices::Touch(1, button);
  Frame();
  EXPECT_EQ(Yaw(), 0);
  for (int i = 1; i <= 5; ++i) {
    // The finger moves left in steps of 60 pixels, 300 in the end, and so leaves the middle of the
    // button far behind.
    Devices::Touch(1, button - vec2(60 * i, 0));
    Frame();
  }
  EXPECT_LT(Yaw(), -5);
  EXPECT_TRUE(view->attackButton->pressed()) << "the button stays pressed while the finger drags";
  Devices::Lift(1);
  Frame();
  EXPECT_FALSE(view->attackButton->pressed());
}

TEST_F(Hands, PlayerInputInfoReportsTheNewestFinger) {
  using Gameplay::PlayerInputInfo;
  PlayerInputInfo::inputArea = view->rotateButton;
  EXPECT_FALSE(PlayerInputInfo::inputInfo().TouchDetected());
  Devices::Touch(1, Free());
  Frame();
  Devices::Touch(2, Free() + vec2(20, 0));
  Frame();
  EXPECT_EQ(PlayerInputInfo::inputInfo().position, Free() + vec2(20, 0));
  EXPECT_EQ(PlayerInputInfo::inputInfo().phase, Touch::Phase::Began);
  Devices::Lift(2);
  Frame();
  // When the newest finger is lifted, the older one, which is still down, is reported again.
  EXPECT_EQ(PlayerInputInfo::inputInfo().position, Free());
}

}  // namespace
