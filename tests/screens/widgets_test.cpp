/*
 * Exercises single widgets on a bare canvas, without the game's screens. Each test builds a widget
 * with an image, adds the component in question, feeds it touches, keys or time, and reads the
 * result from its image, text, scale or animator. Tests that need content mount it before loading
 * from it, and those with managers add these before calling Start. Input takes effect in the next
 * frame, so a frame or a wait stands between an action and its check.
 */
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "framework/audio/clips_manager.h"
#include "framework/audio/mixers_manager.h"
#include "framework/audio/sounds_manager.h"
#include "framework/managers/canvas_manager.h"
#include "framework/managers/common_ui_manager.h"
#include "screens/widgets/animated_repeat_button.h"
#include "screens/widgets/animated_text_counter.h"
#include "screens/widgets/color_controller.h"
#include "screens/widgets/keyboard_key_fake_input.h"
#include "screens/widgets/simple_repeat_button.h"
#include "screens/widgets/ui_pulsing_effect.h"
#include "tests/folder.h"
#include "tests/framework/services.h"

namespace {
using namespace engine;

// The canvas is a member with an initializer, so it exists before the constructor's body runs,
// although it is declared last. The window's size is fixed because the tests touch absolute
// pixels.
struct Widgets : ServicesTest {
  Widgets() {
    Window::SetSize(1280, 720);
    canvas.Add<Canvas>();
  }
  Object& Widget() {
    Object& made = CreateObject("widget", &canvas);
    made.Add<Area>();
    made.Add<Image>();
    // The frame lets the new widget take its place on the canvas before a test touches it.
    Frame();
    return made;
  }
  Object& canvas = CreateObject("Canvas");
};

TEST_F(Widgets, AHeldButtonStaysPressedUntilTheLastFingerIsLifted) {
  Object& widget = Widget();
  auto& button = widget.Add<GameUI::SimpleRepeatButton>();
  const Color& color = widget.Get<Image>()->color;
  Devices::Touch(1, {30, 30});
  Devices::Touch(2, {40, 30});
  // After 0.05 seconds the colour is still on its way. After 0.15 it must equal the pressed colour
  // exactly, not nearly.
  Pass(0.05);
  EXPECT_GT(color.r, 0.5f);
  EXPECT_LT(color.r, 1);
  Pass(0.1);
  EXPECT_EQ(color, button.pressedColor);
  Devices::Lift(2);
  Frame();
  EXPECT_TRUE(button.pressed());
  // The finger that came first remains the button's finger when the second one leaves.
  EXPECT_EQ(button.fingerId(), 1);
  Devices::Lift(1);
  Frame();
  EXPECT_FALSE(button.pressed());
  EXPECT_EQ(color, button.baseColor);
}

TEST_F(Widgets, AnAnimatedButtonSetsItsAnimatorsPressedFlagWhileHeld) {
  Object& widget = Widget();
  // The controller is part of the tests' own content, so this folder has to be mounted before the
  // load.
  Resources::Mount(TestFolder + "/worlds/content");
  auto& animator = widget.Add<Animator>();
  animator.controller = Load<Controller>("pressed");
  widget.Add<GameUI::AnimatedRepeatButton>();
  Devices::Touch(1, {30, 30});
  Pass(0.05);
  EXPECT_TRUE(animator.GetBool("pressed"));
  Devices::Lift(1);
  Pass(0.05);
  EXPECT_FALSE(animator.GetBool("pressed"));
}

TEST_F(Widgets, AShortDragInAListStillClicksTheButton) {
  Object& list = Widget();
  Object& content = Widget();
  content.SetParent(&list);
  list.Add<ScrollView>().content = content.Get<Area>();
  list.Add(*Type::Find("GameUI.ButtonDragFixer"));
  auto& button = content.Add<Button>();
  int clicks = 0;
  button.clicked.Add([&] { ++clicks; });
  // The limit lies between 60 and 90 pixels, and the farthest point decides, not the last: a
  // finger that went 90 away and came back to 5 does not click.
  const struct {
    float farthest, last;  // pixels from where the finger came down
    bool interactable;
    int clicks;
  } cases[] = {
      {0, 0, true, 1}, {60, 60, true, 1}, {90, 90, true, 0}, {90, 5, true, 0}, {60, 60, false, 0}};
  for (const auto& drag : cases) {
    clicks = 0;
    button.interactable = drag.interactable;
    Devices::Touch(1, {300, 300});
    Frame();
    // Each point gets a frame of its own, so that the farthest one is seen before the finger moves
    // on to the last.
    for (const float pixels : {drag.farthest, drag.last}) {
      Devices::Touch(1, {300, 300 + pixels});
      Frame();
    }
    Devices::Lift(1);
    Pass(1);
    EXPECT_EQ(clicks, drag.clicks) << drag.farthest << " and " << drag.last;
  }
}

TEST_F(Widgets, AKeyClicksItsButtonOnceUnlessTheWindowLosesTheFocus) {
  Object& widget = Widget();
  auto& held = widget.Add<GameUI::SimpleRepeatButton>();
  auto& button = widget.Add<Button>();
  widget.Add<KeyboardKeyFakeInput>().key = Key::E;
  int clicks = 0;
  button.clicked.Add([&] { ++clicks; });
  Devices::Press(Key::E);
  Pass(0.2);
  EXPECT_TRUE(held.pressed());
  // The key holds the button down like a finger, and the click comes with the release, not with
  // the press.
  EXPECT_EQ(clicks, 0);
  Devices::Release(Key::E);
  Pass(0.2);
  EXPECT_FALSE(held.pressed());
  EXPECT_EQ(clicks, 1);

  Devices::Press(Key::E);
  Frame();
  // Losing the focus lets go of the button but must not count as a release, so the number of
  // clicks stays at 1.
  Devices::Focus(false);
  Frame();
  EXPECT_FALSE(held.pressed());
  EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, OnlyInteractableButtonsMakeAClickSound) {
  Resources::MountContent();
  auto& sounds = Add<Common::Managers::SoundsManager>();
  sounds.mixer = Load<Mixer>("Audio/Mixers/Mixer");
  auto& clips = Add<Gameplay::Audio::ClipsManager>();
  Add<Gameplay::Audio::MixersManager>();
  Start();
  auto& button = Widget().Add<Button>();
  // Makes a full click and tells whether its sound is playing right after it.
  auto clicks = [&] {
    Devices::Touch(1, {30, 30});
    Frame();
    Devices::Lift(1);
    Frame();
    return sounds.IsPlayingClip(clips.GetClipFor(Gameplay::Audio::GameSound::BUTTON_CLICK));
  };
  // The silent case comes first, because a sound still playing from an earlier click would make
  // this check fail.
  button.interactable = false;
  EXPECT_FALSE(clicks());
  button.interactable = true;
  // A button whose press destroys it makes the sound, too.
  button.clicked.Add([&] { Destroy(&button.Owner()); });
  EXPECT_TRUE(clicks());
}

TEST_F(Widgets, APulsingWidgetGoesOnInAPauseAndStopsAtItsOriginalSize) {
  Object& widget = Widget();
  // The size differs from 1 so that the test notices an effect that sets its factors directly
  // instead of multiplying the original size by them.
  widget.SetLocalScale({2, 2, 1});
  auto& pulse = widget.Add<UIPulsingEffect>();
  // Game time stands still from here on, so the effect has to run on real time.
  Clock::SetScale(0);
  Pass(0.9);
  EXPECT_EQ(widget.LocalScale().x, 2) << "waits";
  Pass(1.5);
  EXPECT_NEAR(widget.LocalScale().x, 2 * pulse.bulkScale, 1e-4f);
  Pass(1.55);
  EXPECT_NEAR(widget.LocalScale().x, 2 * pulse.compressingScale, 0.02f);
  Pass(0.5);
  EXPECT_NEAR(widget.LocalScale().x, 2, 1e-4f);
  Pass(1.5);
  EXPECT_GT(widget.LocalScale().x, 2.1f) << "again";
  // The effect is stopped in the middle of growing, and the original size must be back at once,
  // without another frame.
  pulse.StopEffect();
  EXPECT_EQ(widget.LocalScale(), vec3(2, 2, 1));
}

TEST_F(Widgets, AnAnimatedCounterHalvesTheDifferenceToItsTargetInEachStep) {
  Object& widget = Widget();
  auto& text = widget.Add<Text>();
  auto& counter = widget.Add<Common::GameUI::AnimatedTextCounter>();
  counter.AnimateTo(100, true);
  EXPECT_EQ(text.text, "100");
  // Each step adds half the difference, cut to a whole number but at least 1. From 100 to 105 that
  // is 2, then 1, 1 and 1. The first step happens inside the call, so the record starts with 102.
  counter.AnimateTo(105);
  std::string seen = text.text;
  for (int i = 0; i < 60; ++i) {
    Frame();
    // A number that stays for several frames is noted once.
    if (!seen.ends_with(text.text)) seen += " " + text.text;
  }
  EXPECT_EQ(seen, "102 103 104 105");
  EXPECT_EQ(widget.LocalScale(), vec3(1));
  // Counting down is not animated, even without the second argument.
  counter.AnimateTo(7);
  EXPECT_EQ(text.text, "7") << "down at once";
}

TEST_F(Widgets, ColoursComeFromThePaletteAndKeepTheirAlpha) {
  auto& colors = Add<ColorManager>();
  Start();
  Object& widget = Widget();
  widget.Get<Image>()->color.a = 0.3f;
  auto& controller = widget.Add<ColorController>();
  controller.category = ColorManager::ColorCategory::SC_COLOR;
  controller.UpdateColor();
  EXPECT_EQ(widget.Get<Image>()->color, (Color{1, 0.8f, 0.13f, 0.3f}));
  // A colour missing from the palette turns into black, again without touching the widget's alpha.
  colors.colors.clear();
  controller.UpdateColor();
  EXPECT_EQ(widget.Get<Image>()->color, (Color{0, 0, 0, 0.3f}));
}

TEST_F(Widgets, TheMenuBackgroundIsDrawnBehindItsShadeAndTheScreens) {
  Resources::MountContent();
  Add<Common::Managers::CanvasManager>();
  auto& manager = Add<CommonUIManager>();
  Object& world = CreateObject("world");
  world.Add<Camera>();
  Start();
  Widget();
  // Lists the active children in their order on the canvas. What comes first is drawn first and so
  // lies behind the rest.
  auto seen = [&] {
    std::string names;
    for (Object* child : canvas.Children())
      if (child->ActiveSelf()) names += child->Name() + " ";
    return names;
  };
  // The request is carried out in a later frame, so nothing is to be seen yet.
  manager.SetBackground(true, true);
  EXPECT_EQ(seen(), "widget ") << "only once a frame";
  Frame();
  EXPECT_EQ(seen(), "Background BackgroundOverlay widget ");
  manager.SetBackground(false, false);
  Frame();
  EXPECT_EQ(seen(), "widget ");
  // Without the world there is no camera to fill the screen. The background must then appear
  // although it was asked to be off, while its overlay stays away.
  Destroy(&world);
  manager.SetBackground(false, false);
  Frame();
  EXPECT_EQ(seen(), "Background widget ") << "or there would be nothing behind the widget";
}

}  // namespace
