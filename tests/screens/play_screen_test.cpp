// Tests of the play screen, its buttons, read-outs and notifications.
#include "combat/weapons/armed_player.h"
#include "combat/weapons/inventory.h"
#include "economy/publisher/pause_ad_timer_module.h"
#include "engine/input/devices.h"
#include "engine/input/input.h"
#include "framework/ads/time_based_ad_requirements_module.h"
#include "framework/config/model_manager.h"
#include "framework/managers/total_playtime_manager.h"
#include "options/global_settings.h"
#include "play/gameplay_state.h"
#include "player/player.h"
#include "screens/loading/loading_state.h"
#include "screens/pause/pause_state.h"
#include "screens/play/controls_for.h"
#include "screens/popups/generic_popup_state.h"
#include "screens/popups/toast_manager.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using namespace States;
using engine::Key, engine::MouseButton;
using enum GameplayActionButton;
namespace Devices = engine::Devices;
using Popup = GenericPopupStateStartParameter;

struct PlayScreenTest : GameTest {
  PlayScreenTest() { Pass(1); }
  static StateMachineManager& Screens() { return Manager::Get<StateMachineManager>(); }
  static GameplayState& Screen() { return Screens().GetStateInstance<GameplayState>(); }
  static GameplayStateConnector& View() { return *Screen().connector(); }
  template <class T>
  static bool On() {
    return Screens().IsCurrentStateA<T>();
  }
  /// Presses a key or mouse button, and releases it.
  template <class Button>
  void Press(Button button) {
    Devices::Press(button);
    Frame();
    Devices::Release(button);
    Frame();
    Frame();
  }
  /// Replaces the dig button's action by a counter, and returns the counter.
  static std::shared_ptr<int> CountDigs() {
    auto digs = std::make_shared<int>(0);
    View().SetButtonCallback(DIG_BUTTON, [digs] { ++*digs; });
    return digs;
  }
};

TEST_F(PlayScreenTest, AButtonIsShownWhileItsActionIsPossibleAndNothingHidesIt) {
  GameplayStateConnector& view = View();
  engine::Object& dig = *view.digButton;
  EXPECT_TRUE(dig.Active());
  EXPECT_FALSE(view.attackButton->Owner().Active()) << "this edition has no fights";
  // These are two separate reasons to hide the dig button, and it returns after both are cleared.
  // The first concerns that button alone, the second the whole interface.
  Hidden byVehicle = view.SetButtonVisibility({DIG_BUTTON}, false), byDialogue = view.HideUI(true);
  // While this claim lives, the use button counts as offered and stays visible even though the
  // interface is hidden.
  Common::Claim offer(view.Get(USE_BUTTON).offered);
  Press(Key::B);
  Press(Key::Escape);
  EXPECT_TRUE(On<GameplayState>()) << "what is hidden does nothing";
  EXPECT_FALSE(dig.Active() || view.changeMoveModeButton->Active());
  EXPECT_TRUE(view.useButton->Active());
  // With the dialogue gone the mode button returns, but the vehicle still hides the dig button.
  byDialogue.clear();
  Frame();
  EXPECT_FALSE(dig.Active());
  EXPECT_TRUE(view.changeMoveModeButton->Active());
  byVehicle.clear();
  Frame();
  EXPECT_TRUE(dig.Active());
}

TEST_F(PlayScreenTest, TheLastMinuteBeforeAnAdIsCountedDown) {
  using namespace Common::Managers;
  auto& ads = Gameplay::ModelManager::Of<TimeBasedAdRequirementsModule>();
  auto& timer = Gameplay::ModelManager::Of<PauseAdTimerModule>();
  Common::Model::ModelDescription description("");
  ads.FillModelDescription(description);
  timer.FillModelDescription(description);
  // The defaults of both modules come from one description and go into one settings object. The
  // SetInt and SetBool calls below have to reach both modules through it, which is why it is
  // assigned first.
  auto settings = description.GetDefaultSettings();
  ads.AssignSettings(settings);
  timer.AssignSettings(settings);
  engine::Object& countdown = *View().Owner().Find("pauseAdTimer");
  // The time of the first ad is measured in total playtime, so the test adds to the playtime so
  // far: 70 seconds ahead lies outside the last minute, 8 seconds ahead inside it.
  const int played = TotalPlaytimeManager::GetTotalPlaytime();
  settings.SetInt("ad.pause.firsttime", played + 70);
  settings.SetBool("pause.ad.timer.enabled", true);
  Frame();
  EXPECT_FALSE(countdown.Active()) << "too far away";
  settings.SetInt("ad.pause.firsttime", played + 8);
  Frame();
  Frame();
  ASSERT_TRUE(countdown.Active());
  EXPECT_TRUE(countdown.Get<engine::Text>()->text.find('8') != std::string::npos);
  Pass(3.1);
  // Of the 8 seconds about 3.1 are over, which leaves 4.9. The read-out must say 5, not 4.
  EXPECT_TRUE(countdown.Get<engine::Text>()->text.find('5') != std::string::npos);
  settings.SetBool("pause.ad.timer.enabled", false);
  Frame();
  EXPECT_FALSE(countdown.Active());
}

TEST_F(PlayScreenTest, AKeySwitchesBetweenWalkingAndFlying) {
  auto mode = GlobalSettings::mode();
  Press(Key::F);
  EXPECT_NE(GlobalSettings::mode(), mode);
  // The sprite shows the mode that the button leads to, not the present one: the walking picture
  // is there while the player flies.
  EXPECT_EQ(View().changeMoveModeButton->Find("walkModeSprite")->Active(),
            GlobalSettings::mode() == GlobalSettings::MovingMode::FLYING);
  Press(Key::F);
  EXPECT_EQ(GlobalSettings::mode(), mode);
}

TEST_F(PlayScreenTest, KeysPressedTogetherOpenOneMenu) {
  // Either key opens the pause menu by itself. Both go down before one frame runs, so the game
  // gets the two requests together.
  Devices::Press(Key::Escape);
  Devices::Press(Key::B);
  Frame();
  Devices::Release(Key::Escape);
  Devices::Release(Key::B);
  Pass(0.2);
  EXPECT_TRUE(On<PauseState>());
  EXPECT_FALSE(engine::Input::MouseCaptured());
  EXPECT_EQ(engine::Clock::Scale(), 0);
  // One pop must lead straight back to play. Had both keys pushed a menu, a second one would still
  // lie beneath.
  Screens().PopState();
  Frame();
  EXPECT_TRUE(On<GameplayState>());
  EXPECT_TRUE(engine::Input::MouseCaptured());
  EXPECT_EQ(engine::Clock::Scale(), 1);
}

TEST_F(PlayScreenTest, OnlyAClickDuringPlayDigs) {
  auto digs = CountDigs();
  Press(MouseButton::Left);
  EXPECT_EQ(*digs, 1);

  // The mouse button is held down while the menu closes.
  Press(Key::Escape);
  // This press begins in the menu and lasts for a second of play. A button that went down outside
  // play must not start digging, however long it is held.
  Devices::Press(MouseButton::Left);
  Frame();
  Screens().PopState();
  Pass(1);
  EXPECT_EQ(*digs, 1);
  Devices::Release(MouseButton::Left);
  Frame();

  // Frees the mouse as if the player had left the window's grip. The next click has to catch it
  // again and is used up by that.
  engine::Input::CaptureMouse(false);
  Press(MouseButton::Left);
  EXPECT_TRUE(engine::Input::MouseCaptured());
  EXPECT_EQ(*digs, 1) << "the click that catches the mouse does nothing else";
  Press(MouseButton::Left);
  EXPECT_EQ(*digs, 2);
}

TEST_F(PlayScreenTest, AHeldFingerGoesOnDiggingAsAHeldMouseButtonDoes) {
  auto digs = CountDigs();
  // Two seconds with the mouse set the number that a finger must match later. The exchange reads
  // the counter and sets it back to 0 for the next part.
  Devices::Press(MouseButton::Left);
  Pass(2);
  Devices::Release(MouseButton::Left);
  Pass(0.5);
  const int byMouse = std::exchange(*digs, 0);
  EXPECT_GT(byMouse, 6);

  Devices::Touch(1, {300, 300});  // shows the buttons for fingers
  Frame();
  Devices::Lift(1);
  Frame();
  // The spots are looked up after the touch, when the buttons for fingers are shown and can be
  // hit.
  const engine::vec2 dig = engine::Pointers::FindSpot(*View().digButton).pixel,
                     place = engine::Pointers::FindSpot(*View().addButton).pixel;
  // Returns the digs of one touch and resets the counter. The half second after the lift gives
  // late repeats time to show up in the count.
  auto hold = [&](float seconds) {
    Devices::Touch(1, dig);
    Pass(seconds);
    Devices::Lift(1);
    Pass(0.5);
    return std::exchange(*digs, 0);
  };
  // The first press opens the menu and the second closes it, so the finger comes down right after
  // the return to play.
  Press(Key::Escape);
  Press(Key::Escape);
  // A touch of 0.3 seconds is still a single dig, so the repeats of a held finger must begin later
  // than that.
  EXPECT_EQ(hold(0.3f), 1) << "a slow tap, as soon as the menu has closed";
  EXPECT_EQ(hold(2), byMouse);
  // Touch and lift arrive before the same frame, so the button is never seen held down. Each tap
  // has to count all the same.
  for (int i = 0; i < 10; ++i) {
    Devices::Touch(1, dig);
    Devices::Lift(1);
    Pass(0.1);
  }
  EXPECT_EQ(std::exchange(*digs, 0), 10) << "quick taps, each shorter than a frame";
  Devices::Touch(1, dig);
  Frame();
  // The same finger moves to an empty place without being lifted. The dig from the touch counts,
  // and nothing may be added after it leaves.
  Devices::Touch(1, {300, 300});
  Frame();
  Devices::Lift(1);
  Frame();
  EXPECT_EQ(std::exchange(*digs, 0), 1) << "the finger slides off the button";

  int placed = 0;
  View().SetButtonCallback(ADD_BUTTON, [&] { ++placed; });
  // The second finger goes down first and stays down throughout, also during the wait at the end
  // of the hold. So it may place more often than the other digs, but not less.
  Devices::Touch(2, place);
  EXPECT_EQ(hold(2), byMouse);
  EXPECT_GE(placed, byMouse) << "another finger holds the other button";
}

TEST_F(PlayScreenTest, LosingTheWindowsFocusOpensThePauseMenu) {
  auto digs = CountDigs();
  Devices::Press(MouseButton::Left);
  Frame();
  Devices::Focus(false);
  Frame();
  EXPECT_TRUE(On<PauseState>());
  Devices::Focus(true);
  Frame();
  // Getting the focus back must not close the menu: the player decides when to go on.
  EXPECT_TRUE(On<PauseState>());
  // The button was down for one frame before the focus went, which allows for one dig. More would
  // mean that the held button went on behind the menu.
  EXPECT_LE(*digs, 1);
}

TEST_F(PlayScreenTest, TouchControlsAppearOnATouchAndHideWhenTheMouseMoves) {
  auto* forTouch = View().analog->Owner().GetInParents<ControlsFor>();
  EXPECT_EQ(forTouch->alpha, 0);
  Devices::Touch(1, {300, 300});
  Frame();
  EXPECT_EQ(forTouch->alpha, 1);
  EXPECT_FALSE(engine::Input::MouseCaptured());
  Devices::Lift(1);
  Frame();
  // Lifting the finger does not hide the controls, or they would vanish between two taps. It takes
  // a movement of the mouse.
  EXPECT_EQ(forTouch->alpha, 1);
  Devices::TurnMouse({5, 0});
  Frame();
  EXPECT_EQ(forTouch->alpha, 0);
}

TEST_F(PlayScreenTest, TheClockShowsTheTimeOfDay) {
  GameplayStateConnector& view = View();
  auto& time = engine::CreateObject("time").Add<engine::Text>();
  // The view is given a text made here, so the test can read what UpdateTime writes whether or not
  // this edition has a clock.
  view.time = time;
  for (auto [day, text] : {std::pair{0.5f, "12:00"},
                           {13 / 24.0f, "13:00"},
                           {0.25f, "06:00"},
                           {0.7f, "16:47"}}) {  // 16.8 hours, minus a rounding error
    // The argument is a fraction of the day, so 0.25 * 24 gives 6 hours. Minutes are cut and not
    // rounded, which is why 0.7f, stored slightly too small, falls back to 16:47.
    view.UpdateTime(day);
    EXPECT_EQ(time.text, text);
  }
}

// These tests start the edition they need themselves, unlike those of PlayScreenTest.
struct Editions : StoreTest {};

TEST_F(Editions, TheSurvivalHudShowsHealthArmourAndArrows) {
  Start("monster-nights");
  ReturnToPlay();
  engine::Object& player = Player::get()->Owner();
  Health& health = *player.Get<Health>();
  health.SetHp(health.maxHp / 2);
  Inventory& inventory = *player.Get<Inventory>();
  // Adds what is missing up to 7, so the count is right whatever the edition gives the player at
  // the start.
  inventory.AddItem(599, 7 - inventory.GetQuantity(599));
  Pass(0.2);
  const GameplayStateConnector& view = *GameplayStateConnector::Current();
  // Adds up how full the pictures of a row are. A half filled picture counts as 0.5, so the sum
  // can be compared with the health in one number.
  auto filled = [](const PictureRow& row) {
    float sum = 0;
    for (engine::Object* picture : row.Owner().Children())
      sum += picture->Find("full")->Get<engine::Image>()->fillAmount;
    return sum;
  };
  // Half the health fills 2.5 pictures, so a full row is worth 5.
  EXPECT_FLOAT_EQ(filled(*view.hp), 2.5f);
  EXPECT_EQ(view.arrows->text, "7/64");
  EXPECT_FALSE(view.armor->Owner().Active());
  // Without an Armor component the row stays hidden, as checked above. Adding one during play must
  // bring the row up.
  player.GetOrAdd<Armor>().Init(10);
  Pass(0.2);
  EXPECT_TRUE(view.armor->Owner().Active());
  EXPECT_FLOAT_EQ(filled(*view.armor), 3);
}

TEST_F(Editions, TheWindowsShownAtStartupCanBeSwitchedOff) {
  StartGame("wardrobe");
  auto& screens = Manager::Get<StateMachineManager>();
  // The flag has to be set before the level is loaded, since the startup windows come up once play
  // begins.
  screens.GetStateInstance<GameplayState>().supressAllStartupWindows = true;
  screens.SetState<LoadLevelState>();
  Pass(4);
  EXPECT_FALSE(screens.IsStacked(*engine::Type::Find("States.DressupState")));
  // Makes sure that the level did open. Otherwise the missing window would say nothing about the
  // flag.
  EXPECT_TRUE(IsWorldOpen());
}

TEST_F(PlayScreenTest, TheFishingTutorialLeadsToTheFishingScreen) {
  engine::Object& pages = *engine::Instantiate("fishing/pages", &View().Owner());
  const HudElement& element = *pages.Get<HudElement>();
  Pass(0.2);
  EXPECT_TRUE(element.Wanted());
  Press(Key::Enter);
  EXPECT_TRUE(pages.Find("tutorialState2")->Active());
  EXPECT_TRUE(IsPlaying());
  Press(Key::Enter);
  // The push is looked up in the log, so the check holds even if the fishing screen does not stay
  // open.
  EXPECT_NE(log.find("Push States.FishingState"), std::string::npos);
  EXPECT_FALSE(element.Wanted());
}

TEST_F(PlayScreenTest, ToastsAreShownOneAfterTheOtherEvenInAPause) {
  // The claim keeps the game paused for the whole test, so the toasts must not depend on game
  // time.
  Common::Claim pause(Screens().paused);
  auto& manager = Manager::Get<ToastManager>();
  auto shown = [&] {
    return manager.toasterInstance()->Owner().GetInChildren<engine::Text>()->text;
  };
  for (const char* text : {"one", "two", "three"}) manager.ShowToast(text);
  // The three looks come at 0.1, 1.8 and 3.5 seconds. Each falls into the time of the toast whose
  // turn it is, and at 5.1 seconds the last one has to be over.
  for (const char* text : {"one", "two", "three"}) {
    Pass(0.1);
    EXPECT_EQ(shown(), text);
    EXPECT_TRUE(manager.toasterInstance()->showing());
    Pass(1.6);
  }
  EXPECT_FALSE(manager.toasterInstance()->showing());

  manager.ShowToast("old");
  manager.ShowToast("never seen");
  Pass(1.4);
  // Hiding must also empty the queue, or "never seen" would come next.
  manager.HideNotificationImmediately();
  manager.ShowToast("new");
  // By now 2.4 seconds have passed since "old" appeared. Its timer must not end the new toast,
  // which is just 1 second old.
  Pass(1);  // the time of the hidden toast is over
  EXPECT_EQ(shown(), "new");
  EXPECT_TRUE(manager.toasterInstance()->showing());
}

TEST_F(PlayScreenTest, ToastsWaitWhileTheMenuIsOpen) {
  auto& manager = Manager::Get<ToastManager>();
  for (const char* text : {"one", "two"}) manager.ShowToast(text);
  Pass(0.1);
  const Toast& toast = *manager.toasterInstance();
  for (Key opens : {Key::Escape, Key::B}) {
    Press(opens);
    ASSERT_TRUE(On<PauseState>());
    // Two seconds are longer than a toast lasts, so "one" would be over if its time ran on behind
    // the menu. It has to come back after each visit.
    Pass(2);
    EXPECT_FALSE(toast.showing()) << "it would cover the menu's tabs";
    Press(Key::Escape);
    ASSERT_TRUE(toast.showing());
    EXPECT_EQ(toast.Owner().GetInChildren<engine::Text>()->text, "one");
  }
  Pass(1.7);
  EXPECT_TRUE(toast.showing());
  EXPECT_EQ(toast.Owner().GetInChildren<engine::Text>()->text, "two");
}

TEST_F(PlayScreenTest, RepeatedToastsWithTheSameTextAreShownOnce) {
  auto& manager = Manager::Get<ToastManager>();
  for (int i = 0; i < 20; ++i) {
    manager.ShowToast("No arrows left");
    // The other text comes in the middle, followed by ten more calls with the first. Those must
    // not queue again although the last toast in the queue differs, so comparing with the newest
    // one alone is not enough.
    if (i == 9) manager.ShowToast("Night is coming");
  }
  Pass(1.8);
  const Toast& toast = *manager.toasterInstance();
  EXPECT_EQ(toast.Owner().GetInChildren<engine::Text>()->text, "Night is coming");
  Pass(1.8);
  EXPECT_FALSE(toast.showing());
}

TEST_F(PlayScreenTest, NotificationsWaitWhileTheirScreenIsCovered) {
  auto& notice = engine::CreateObject("notice", &View().Owner()).Add<TopNotification>();
  Press(Key::Escape);
  for (const char* text : {"one", "two"})
    notice.Show(std::make_shared<TopNotification::ShowInformation>(text, 0.5f, false));
  // Both texts would have run out in this time, as each is meant to last half a second. They must
  // wait until the menu is gone.
  Pass(2);
  EXPECT_FALSE(notice.showing());
  Screens().PopState();
  Pass(0.1);
  EXPECT_TRUE(notice.showing());
  Pass(0.8);
  EXPECT_TRUE(notice.showing()) << "the second one";
  Pass(0.8);
  EXPECT_FALSE(notice.showing());
}

TEST_F(PlayScreenTest, OnlyOneNotificationIsShownAtEachPlace) {
  auto add = [&] { return &engine::CreateObject("n", &View().Owner()).Add<TopNotification>(); };
  TopNotification *quest = add(), *level = add(), *gathered = add();
  // The first two notices share one place and take turns. This one has a place to itself and may
  // show beside them.
  gathered->hasOwnPlace = true;
  for (auto* notice : {quest, level, gathered})
    notice->Show(std::make_shared<TopNotification::ShowInformation>("text", 0.5f, false));
  EXPECT_TRUE(quest->showing() && gathered->showing());
  EXPECT_FALSE(level->showing());
  Pass(0.8);
  EXPECT_FALSE(quest->showing());
  EXPECT_TRUE(level->showing());
  level->Show(std::make_shared<TopNotification::ShowInformation>("more", 0.5f, false));
  quest->Show(std::make_shared<TopNotification::ShowInformation>("more", 0.5f, false));
  // The level notice asked for its next text before the quest notice did. Still, once it is hidden
  // the place goes to the one that has been waiting.
  level->HideImmediately();
  EXPECT_TRUE(quest->showing()) << "its turn has come";
}

TEST_F(PlayScreenTest, PopupButtonsCallTheirCallbacks) {
  Screens().PushState<GenericPopupState>(Popup::OnPaymentError());
  Frame();
  // Asks for the connector anew at each use, so the second popup is not read through a pointer
  // taken from the first.
  auto view = [&] { return Screens().GetStateInstance<GenericPopupState>().connector(); };
  EXPECT_FALSE(view()->rightButton->Owner().Active());
  view()->leftButton->Click();
  Frame();
  EXPECT_TRUE(On<GameplayState>());

  int retries = 0;
  // The retry callback just counts and pops nothing. That is why the popup must still be on top
  // after the click.
  Screens().PushState<GenericPopupState>(Popup::OnInternetError([] {}, [&] { ++retries; }));
  Frame();
  view()->rightButton->Click();
  Frame();
  EXPECT_EQ(retries, 1);
  EXPECT_TRUE(On<GenericPopupState>()) << "closing is up to the caller";
}

}  // namespace
