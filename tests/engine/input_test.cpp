/*
 * Queues simulated device events, runs frames and checks what Input reports about keys, touches,
 * typed text and focus. Events sent through Devices wait for the next Frame(), so the checks of
 * their effect come after one, while StartTyping() and the destruction of the component that types
 * take effect at once. The last test pushes raw SDL events instead, which also covers the
 * conversion from window coordinates and SDL's finger numbers.
 */
#include "engine/input/input.h"

#include <SDL2/SDL.h>

#include "engine/input/devices.h"
#include "tests/engine/drawing.h"

namespace {
using namespace engine;

struct Inputs : EngineTest {
  /// The key's state as text: "k" while it is held, "+" in the frame of its press, and "-" in the
  /// frame of its release.
  std::string State(Key key) {
    return std::string(Input::Pressed(key) ? "+" : "") + (Input::Held(key) ? "k" : "") +
           (Input::Released(key) ? "-" : "");
  }
};

/// Records the callbacks for focus and quitting.
struct Watcher : Component {
  std::string events;
  DESCRIBE(Watcher, Component)
  void OnPause(bool paused) override { events += paused ? "pause " : "go on "; }
  void OnQuit() override { events += "quit "; }
};

// Three changes of one key are queued before the first frame. They are spread over the frames, one
// change in each: press, release, press, and in the fourth frame the key is simply held. Merging
// them would lose a quick tap.
TEST_F(Inputs, AKeyReleasedAtOnceStillCountsAsHeldForOneFrame) {
  Devices::Press(Key::Space);
  Devices::Release(Key::Space);
  Devices::Press(Key::Space);
  std::string frames;
  for (int i = 0; i < 4; ++i) {
    Frame();
    frames += State(Key::Space) + " ";
  }
  EXPECT_EQ(frames, "+k - +k k ");
}

TEST_F(Inputs, MovementKeysSetTheHorizontalAndVerticalInput) {
  Devices::Press(Key::A);
  Devices::Press(Key::Up);
  Frame();
  EXPECT_EQ(Input::Horizontal(), -1);
  EXPECT_EQ(Input::Vertical(), 1);
  // A is still held, so both directions cancel out: -1 + 1 = 0.
  Devices::Press(Key::D);
  Frame();
  EXPECT_EQ(Input::Horizontal(), 0);
}

TEST_F(Inputs, TheLeftMouseButtonActsAsFinger0) {
  Devices::MoveMouse({10, 20});
  Frame();
  EXPECT_TRUE(Input::Touches().empty());
  Devices::Press(MouseButton::Left);
  // Movement in the frame of the press must not hide the beginning of the touch: the phase stays
  // Began, and the touch starts from the last place, (18, 24).
  Devices::MoveMouse({15, 20});
  Devices::MoveMouse({18, 24});
  Frame();
  ASSERT_TRUE(Input::FindTouch(0));
  EXPECT_EQ(Input::FindTouch(0)->phase, Touch::Phase::Began);
  Devices::MoveMouse({20, 24});
  Devices::MoveMouse({28, 24});
  Frame();
  EXPECT_EQ(Input::FindTouch(0)->phase, Touch::Phase::Moved);
  // The moves of one frame add up: from x = 18 over 20 to 28 makes 10.
  EXPECT_EQ(Input::FindTouch(0)->movement, vec2(10, 0));
  Frame();
  EXPECT_EQ(Input::FindTouch(0)->phase, Touch::Phase::Stationary);
  Devices::Release(MouseButton::Left);
  Frame();
  EXPECT_EQ(Input::FindTouch(0)->phase, Touch::Phase::Ended);
  // An ended touch is reported for one frame, then it is gone.
  Frame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(Inputs, FingersAreTrackedSeparately) {
  Devices::Touch(1, {100, 100});
  Devices::Touch(2, {200, 100});
  Frame();
  Devices::Lift(1);
  Devices::Touch(2, {210, 100});
  Frame();
  EXPECT_EQ(Input::FindTouch(1)->phase, Touch::Phase::Ended);
  EXPECT_EQ(Input::FindTouch(2)->movement, vec2(10, 0));
}

TEST_F(Inputs, ACapturedMouseMakesNoTouches) {
  Devices::Touch(0, {100, 100});
  Frame();
  Input::CaptureMouse(true);
  Frame();
  // Capturing the mouse in the middle of a touch cancels it instead of ending it, so that it
  // doesn't pass for a finished tap.
  EXPECT_EQ(Input::FindTouch(0)->phase, Touch::Phase::Canceled);
  Devices::Release(MouseButton::Left);
  Devices::TurnMouse({5, 0});
  Devices::TurnMouse({5, -2});
  Frame();
  // Turns add up, (5, 0) + (5, -2), but the position stays where finger 0 had put it before the
  // capture.
  EXPECT_EQ(Input::MouseMovement(), vec2(10, -2));
  EXPECT_EQ(Input::MousePosition(), vec2(100, 100));
  Devices::Press(MouseButton::Left);
  Frame();
  EXPECT_TRUE(Input::Pressed(MouseButton::Left));
  EXPECT_TRUE(Input::Touches().empty());
}

// After ViewChanged(), a press that was probably aimed at the old view is still Held but not
// Pressed. Which presses are ignored depends on what came just before the change: after a click,
// clicks at the same place; after a key, that same key; after neither, any of the presses tried
// here. Half a second without presses ends this.
TEST_F(Inputs, APressMeantForTheViewBeforeOnlyHolds) {
  // Presses and releases a key or mouse button in two frames and returns whether the press
  // counted. It must be held in either case.
  auto tap = [this](auto button) {
    Devices::Press(button);
    Frame();
    const bool counts = Input::Pressed(button);
    EXPECT_TRUE(Input::Held(button));
    Devices::Release(button);
    Frame();
    return counts;
  };
  auto click = [&](vec2 place) {
    Devices::MoveMouse(place);
    return tap(MouseButton::Left);
  };
  const vec2 here{100, 100}, there{200, 100};
  EXPECT_TRUE(click(here));
  Input::ViewChanged();  // the click has closed a window
  EXPECT_FALSE(click(here)) << "the second half of a double click";
  EXPECT_FALSE(click(here)) << "the third click";
  EXPECT_TRUE(click(there)) << "the player knows what is there";
  Pass(0.5);
  EXPECT_TRUE(click(here));

  // This frame without input separates the change from the last click, so the change isn't put
  // down to it. Now another place is no excuse, and Escape is ignored too.
  Frame();
  Input::ViewChanged();  // a window has opened by itself
  EXPECT_FALSE(click(there));
  EXPECT_FALSE(tap(Key::Escape));
  Pass(0.5);
  EXPECT_TRUE(click(there));

  EXPECT_TRUE(tap(Key::E));
  Input::ViewChanged();
  // One frame of a whole second must not use up the waiting time, as the player hasn't seen the
  // new view yet.
  Loop::Frame(1);  // the making of the window takes long
  EXPECT_FALSE(tap(Key::E));
  EXPECT_TRUE(tap(Key::Enter));
  EXPECT_TRUE(tap(Key::Escape));
  Input::ViewChanged();
  EXPECT_TRUE(tap(Key::Escape)) << "the player wants to leave two windows";
  Input::CaptureMouse(true);
  Pass(1);
  EXPECT_TRUE(tap(Key::Escape));
  Input::ViewChanged();
  Input::CaptureMouse(false);
  EXPECT_FALSE(tap(Key::Escape)) << "the first press has opened the menu";

  // The first touch counts, as the last change followed a key. The second one repeats it right
  // after a change, so it exists but starts as Stationary, without Began.
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Stationary}) {
    Devices::Touch(1, here);
    Frame();
    EXPECT_EQ(Input::FindTouch(1)->phase, phase);
    Devices::Lift(1);
    Frame();
    Input::ViewChanged();
  }
}

TEST_F(Inputs, APressMeantForTheViewBeforeCountsIfItGoesOn) {
  Frame();
  Input::ViewChanged();
  Devices::Press(MouseButton::Left);
  Devices::Touch(1, {100, 100});
  int clicks = 0, touches = 0;
  // Adds to the totals outside, so the second call returns the presses of both calls. The first
  // runs 0.3 * 60 = 18 frames, in which nothing may count; in the next 60, the click and the touch
  // must each count exactly once.
  auto count = [&](float seconds) {
    for (int frames = int(seconds * 60); frames > 0; --frames) {
      Frame();
      clicks += Input::Pressed(MouseButton::Left);
      touches += Input::FindTouch(1)->phase == Touch::Phase::Began;
    }
    return clicks + touches;
  };
  EXPECT_EQ(count(0.3f), 0);
  EXPECT_EQ(count(1), 2);
  EXPECT_EQ(clicks, 1);
}

TEST_F(Inputs, KeysDontReachTheGameWhileTyping) {
  auto& field = CreateObject("field").Add<Watcher>();
  Devices::Press(Key::W);
  Frame();
  Input::StartTyping(field);
  EXPECT_FALSE(Input::Held(Key::W)) << "all keys are released when typing starts";
  Devices::Compose("ni");
  Devices::Press(Key::Space);  // selects a suggestion of the input method
  Devices::Type("你");
  Devices::Press(Key::LeftShift);
  Devices::Press(Key::Left);
  Frame();
  // Five events make four entries: the space between "ni" and "你" is left out because the input
  // method uses it. Unlike changes of a key in the game, they all arrive in one frame.
  ASSERT_EQ(Input::TypedNow().size(), 4u);
  EXPECT_EQ(Input::TypedNow()[0].text, "ni");
  EXPECT_EQ(Input::TypedNow()[1].text, "你");
  EXPECT_EQ(Input::TypedNow()[3].key, Key::Left);
  EXPECT_TRUE(Input::TypedNow()[3].shift);
  EXPECT_FALSE(Input::Held(Key::Left));

  Destroy(&field.Owner());
  EXPECT_FALSE(Input::IsTyping()) << "typing ends when the text field is destroyed";
  Devices::Press(Key::Left);  // key repeat, because the key is still held
  Frame();
  EXPECT_FALSE(Input::Held(Key::Left));
  // For the game the key was not held, so this release changes nothing and the new press counts in
  // the very next frame.
  Devices::Release(Key::Left);
  Devices::Press(Key::Left);
  Frame();
  EXPECT_TRUE(Input::Pressed(Key::Left));

  auto& name = CreateObject("name").Add<Watcher>();
  Input::StartTyping(name);
  // The game doesn't get this Enter, but it must still be remembered as the cause of the change of
  // view below.
  Devices::Press(Key::Enter);
  Devices::Release(Key::Enter);
  Frame();
  Input::StopTyping();
  Input::ViewChanged();  // Enter has ended the typing and closed the window
  Devices::Press(Key::Enter);
  Frame();
  EXPECT_FALSE(Input::Pressed(Key::Enter)) << "the second half of a double press";
}

TEST_F(Inputs, TheGamePausesWithoutFocusAndQuitsWhenItsWindowCloses) {
  auto& watcher = CreateObject("w").Add<Watcher>();
  Devices::Press(Key::W);
  Devices::Touch(1, {1, 1});
  Frame();
  Devices::Focus(false);
  Frame();
  EXPECT_FALSE(Input::Held(Key::W));
  EXPECT_EQ(Input::FindTouch(1)->phase, Touch::Phase::Canceled);
  // Both events are handled in one frame, and the order of the callbacks must be that of the
  // events.
  Devices::Focus(true);
  Devices::Close();
  Frame();
  EXPECT_EQ(watcher.events, "pause go on quit ");
  EXPECT_TRUE(Loop::Quitting());
}

struct WindowInputs : DrawingTest {
  // SDL copies the event into its queue, so a pointer to the parameter is enough.
  static void Send(SDL_Event event) { SDL_PushEvent(&event); }
};

TEST_F(WindowInputs, WindowEventsAreConvertedToPixelsWithYUp) {
  Window::SetSize(200, 100);
  Frame();
  SDL_Event event{};
  event.type = SDL_MOUSEMOTION;
  event.motion.windowID = 1;
  event.motion.x = 150;
  event.motion.y = 19;
  Send(event);
  // SDL_Event is a union, so the fields of the last event would otherwise show through in the
  // next.
  event = {};
  event.type = SDL_FINGERDOWN;
  event.tfinger.fingerId = 0x7fff1234;
  event.tfinger.x = 0.25f;
  event.tfinger.y = 0.25f;
  Send(event);
  event = {};
  event.type = SDL_KEYDOWN;
  event.key.keysym.scancode = SDL_SCANCODE_SPACE;
  Send(event);
  Frame();
  // SDL counts y from the top, and the position is the middle of the pixel: 150 + 0.5 and 100 - 19
  // - 0.5.
  EXPECT_EQ(Input::MousePosition(), vec2(150.5f, 80.5f));
  // SDL's large finger id becomes the small number 1; 0 is the finger of the mouse.
  ASSERT_TRUE(Input::FindTouch(1));
  // SDL gives fingers as fractions of the window: 0.25 * 200 = 50 and (1 - 0.25) * 100 = 75.
  EXPECT_EQ(Input::FindTouch(1)->position, vec2(50, 75));
  EXPECT_TRUE(Input::Pressed(Key::Space));
}

}  // namespace
