// Tests of the step-by-step tutorial and of its dark mask with a hole.
#include "guides/generic_tutorial.h"

#include "common/scene/camera_handle.h"
#include "engine/canvas/canvas.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/input/input.h"
#include "framework/managers/canvas_manager.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using engine::vec2;
using Shape = GenericTutorial::Shape;
namespace Masks = GenericTutorialMaskGenerator;

struct MaskTest : EngineTest {
  // The window outlives the test, so its usual size is put back for the tests that follow.
  ~MaskTest() override { engine::Window::SetSize(1280, 720); }
  static constexpr engine::Color Dark{0, 0, 0, 0.8f};
  // The alpha of Dark as a byte: 0.8 * 255 = 204.
  static constexpr int DarkAlpha = 204;
};

TEST_F(MaskTest, TheTutorialMaskHasAQuarterOfTheScreensResolution) {
  // A quarter that ends in a half goes to the even neighbour: 1082 / 4 = 270.5 gives 270, 1086 / 4
  // = 271.5 gives 272, and 722 / 4 = 180.5 gives 180.
  for (auto [width, height, maskWidth, maskHeight] :
       {std::array{1080, 2340, 270, 585}, {1082, 720, 270, 180}, {1086, 722, 272, 180}}) {
    engine::Window::SetSize(width, height);
    auto mask = Masks::CreateMask({}, Shape::WHOLE_SCREEN_DARK, Dark);
    EXPECT_EQ(mask->Size(), vec2(maskWidth, maskHeight));
    EXPECT_EQ(mask->texture->Get(5, 5).a, DarkAlpha);
  }
}

TEST_F(MaskTest, HolesInTheTutorialMaskHaveSoftEdges) {
  engine::Window::SetSize(800, 800);
  const engine::Rect hole{{160, 160}, {320, 560}};  // in the mask: 40 x 100 pixels from (40, 40)
  auto rect = Masks::CreateMask(hole, Shape::RECT, Dark)->texture;
  EXPECT_EQ(rect->Get(39, 90).a, DarkAlpha);
  EXPECT_EQ(rect->Get(40, 90).a, DarkAlpha);
  // The edge fades inside the hole: column 40 is still fully dark, column 42 has 204 * 0.9375 =
  // 191.25, and column 44 is clear. Column 80 is the first one past the hole.
  EXPECT_NEAR(rect->Get(42, 90).a, DarkAlpha * (1 - 0.0625), 1);
  EXPECT_EQ(rect->Get(44, 90).a, 0);
  EXPECT_EQ(rect->Get(80, 90).a, DarkAlpha);
  // The circle's center is that of the hole, (60, 90). The point 35 pixels below it is clear and
  // the one 51 below is dark. (97, 127) is 37 pixels away in both directions, which a square of
  // half side 50 would contain, but its distance is about 52.
  auto circle = Masks::CreateMask(hole, Shape::CIRCLE, Dark)->texture;
  EXPECT_EQ(circle->Get(60, 90).a, 0);
  EXPECT_EQ(circle->Get(60, 125).a, 0);
  EXPECT_EQ(circle->Get(60, 141).a, DarkAlpha);
  EXPECT_EQ(circle->Get(97, 127).a, DarkAlpha) << "a circle has no corners";
  auto picture = std::make_shared<engine::Texture>(2, 1, engine::Pixel{0, 0, 0, 40});
  const engine::Sprite sprite(picture);
  auto custom = Masks::CreateMask(hole, Shape::CUSTOM, Dark, &sprite)->texture;
  // The picture is twice as wide as high and covers the hole: 200 x 100 pixels, enlarged by 1.3.
  EXPECT_EQ(custom->Get(60, 90).a, 40);
  // Enlarged to 260 x 130 around (60, 90), the picture reaches x = 190 and y = 155. This point is
  // therefore still inside and shows the picture's own alpha, while row 157 below is outside.
  EXPECT_EQ(custom->Get(180, 150).a, 40);
  EXPECT_EQ(custom->Get(60, 157).a, DarkAlpha);
}

struct GenericTutorialTest : GameTest {
  // Members are initialized in the order of their declaration, and button needs canvas to become
  // its child.
  engine::Canvas& canvas = Manager::Get<Common::Managers::CanvasManager>().canvas();
  engine::Object& button = engine::CreateObject("target", &canvas.Owner());
  GenericTutorial& guide = engine::CreateObject("guide").Add<GenericTutorial>();
  // A log of callbacks and presses, each followed by a space, so that one comparison checks both
  // what ran and in which order.
  std::string heard;

  GenericTutorialTest() {
    States::OpenMenu();  // the mouse isn't captured in the menu
    auto& area = button.Add<engine::Area>();
    // Tied to the right edge, the target moves when the window changes its width, so a hole left
    // at its old place would be noticed.
    area.anchor = vec2(1, 0);
    area.position = {-150, 200};
    area.size = {200, 80};
    button.Add<engine::Image>();
    button.Add<engine::Button>().clicked.Add([this] { heard += "pressed "; });
    // With this method the tutorial waits for StartTutorial, so each test can change the steps and
    // options first.
    guide.startMethod = GenericTutorial::TutorialStartMethod::CALLBACK;
    guide.tutorialSteps = {Step("one"), Step("two")};
    Play::Pass(0.5);
  }
  ~GenericTutorialTest() override { engine::Window::SetSize(1280, 720); }

  GenericTutorial::TutorialStep Step(const std::string& name) {
    using Type = GenericTutorial::CallbackType;
    auto say = [this, name](const std::string& what) {
      // The name and the event are captured by value, because the callback runs after Step has
      // returned.
      return [this, name, what] { heard += name + "." + what + " "; };
    };
    return {.element = button,
            .shape = Shape::RECT,
            .tutorialCallbacks = {{.type = Type::ON_STEP_INIT, .action = say("init")},
                                  {.type = Type::ON_STEP_SPAWN, .action = say("spawn")},
                                  {Type::ON_ELEMENT_CLICK, {button.Get<engine::Button>()}},
                                  {.type = Type::ON_STEP_CHANGE, .action = say("change")}}};
  }
  // Searches by name on every call, as the mask comes and goes with the tutorial; null means that
  // none is there.
  static engine::Object* Mask() { return engine::FindObject("Mask"); }
  // Time passes between touching and lifting, so that the two are handled in different frames, as
  // with a real finger.
  static void Click(vec2 pixel) {
    engine::Devices::Touch(0, pixel);
    Play::Pass(0.1);
    engine::Devices::Lift(0);
    Play::Pass(0.1);
  }
  vec2 Target() const { return button.Get<engine::Area>()->OnScreen().Center(); }
};

TEST_F(GenericTutorialTest, TheHoleIsAroundTheTargetInAnyWindowSize) {
  // Otherwise the press inside the hole would end the step, and the other window sizes would have
  // no mask to look at.
  guide.autoChangeSteps = false;
  guide.StartTutorial();
  for (auto [width, height] : {std::pair{1280, 1024}, {2560, 1440}, {700, 900}}) {
    engine::Window::SetSize(width, height);
    Play::Pass(0.2);
    const auto seen = button.Get<engine::Area>()->OnScreen();
    auto alpha = [&](vec2 pixel) {
      const auto& mask = *Mask()->Get<engine::Image>()->sprite->texture;
      // The mask has fewer pixels than the window, so it is sampled by the fraction of the width
      // and height instead of by pixel.
      return mask.Sample(pixel.x / float(width), pixel.y / float(height)).a;
    };
    EXPECT_LT(alpha(seen.Center()), 0.05f) << width;
    EXPECT_LT(alpha(seen.min + 2.0f), 0.2f) << width;
    EXPECT_GT(alpha(seen.min - seen.Size() * 0.25f), 0.6f) << width;
    EXPECT_GT(alpha(seen.max + seen.Size() * 0.25f), 0.6f) << width;
    // Removes what the start of the step or the previous size has logged, so that only the clicks
    // below count.
    heard.clear();
    Click(seen.min + 3.0f);
    EXPECT_EQ(heard, "pressed ") << width;
    Click(seen.min - seen.Size() * 0.3f);
    EXPECT_EQ(heard, "pressed ") << width << ": a click outside the hole has no effect";
  }
}

TEST_F(GenericTutorialTest, PressingTheTargetStartsTheNextStep) {
  guide.pauseGameOnTutorial = true;
  guide.blockInputBetweenSteps = true;
  // Only the first step has delays: half a second between its init and its spawn, and another
  // between the press and its change.
  guide.tutorialSteps[0].delayBefore = guide.tutorialSteps[0].delayAfter = 0.5f;
  States::ReturnToPlay();
  Play::Pass(0.2);
  guide.StartTutorial();
  EXPECT_EQ(engine::Clock::Scale(), 0);
  EXPECT_FALSE(engine::Input::MouseCaptured()) << "the player needs the cursor";
  // After 0.3 s only init has run, and after 0.6 s spawn has too. The game is paused all the
  // while, so the delays can't depend on the scaled clock.
  Play::Pass(0.3);
  EXPECT_EQ(heard, "one.init ");
  Play::Pass(0.3);
  EXPECT_EQ(heard, "one.init one.spawn ");
  Click(Target());
  // Each click takes 0.2 s, so this one falls into the 0.5 s after the first press, when input is
  // blocked and even the button itself hears nothing.
  Click(Target());
  EXPECT_EQ(heard, "one.init one.spawn pressed ") << "the second press is too early";
  Play::Pass(0.3);
  EXPECT_EQ(heard, "one.init one.spawn pressed one.change two.init two.spawn ");
  heard.clear();
  Click(Target());
  EXPECT_EQ(heard, "pressed two.change ");
  EXPECT_FALSE(Mask());
  EXPECT_EQ(engine::Clock::Scale(), 1);
  // The index is one past the last of the two steps once the tutorial is over.
  EXPECT_EQ(guide.currentStep(), 2);
}

TEST_F(GenericTutorialTest, TheMaskDisappearsWhenTheTutorialCantGoOn) {
  // Counts the three endings below: a vanished target, a click outside the hole, and the
  // destruction of the guide. Each must be reported once.
  int ended = 0;
  guide.ended.Add([&] { ++ended; });
  auto start = [&] {
    guide.StartTutorial();
    Play::Pass(0.1);
    EXPECT_TRUE(Mask());
  };
  start();
  button.SetActive(false);
  Play::Pass(2);
  EXPECT_FALSE(Mask()) << "the target disappeared";
  button.SetActive(true);

  start();
  // This click is outside the hole, but has no effect until endsOutside is set; the same click
  // then ends the tutorial.
  Click({30, 30});
  EXPECT_TRUE(Mask());
  guide.endsOutside = true;
  Click({30, 30});
  EXPECT_FALSE(Mask()) << "the player clicked outside the hole";

  States::ReturnToPlay();
  Play::Pass(0.2);
  guide.pauseGameOnTutorial = true;
  start();
  EXPECT_EQ(engine::Clock::Scale(), 0);
  // This destroys the guide together with its object, so guide must not be used from here on.
  engine::Destroy(&guide.Owner());
  Play::Pass(0.1);
  EXPECT_EQ(ended, 3);
  EXPECT_FALSE(Mask()) << "the tutorial was destroyed";
  EXPECT_EQ(engine::Clock::Scale(), 1) << "the game isn't paused any more";
}

TEST_F(GenericTutorialTest, APressThatEndsTheTutorialReachesWhatItMeant) {
  engine::Object& other = engine::CreateObject("other", &canvas.Owner());
  auto& area = other.Add<engine::Area>();
  area.anchor = vec2(0);
  area.position = area.size = vec2(100);
  other.Add<engine::Image>();
  other.Add<engine::Button>().clicked.Add([this] { heard += "other "; });
  guide.endsOutside = true;
  guide.StartTutorial();
  Play::Pass(0.1);
  heard.clear();
  // The press has to do two things: end the tutorial and still reach the button under the mask.
  // The log holds no "one.change", so the step doesn't count as done.
  Click(area.OnScreen().Center());
  EXPECT_FALSE(Mask());
  EXPECT_EQ(heard, "other ");
}

TEST_F(GenericTutorialTest, NothingIsDarkWhileAThingToLookAtIsBehindThePlayer) {
  States::ReturnToPlay();
  Play::Pass(0.2);
  const engine::Object& eye = CameraHandle::Main()->Owner();
  engine::Object& thing = engine::CreateObject("thing");
  thing.Add<engine::Model>().mesh = engine::Load<engine::Mesh>("models/cube");
  guide.tutorialSteps = {{.element = thing, .shape = Shape::RECT}};
  // In front, behind and in front again: the dark picture must also come back. While the thing is
  // behind, the mask object stays and just its image is switched off.
  for (const float distance : {6.0f, -6.0f, 6.0f}) {
    thing.SetPosition(eye.Position() + distance * eye.Forward());
    if (!guide.IsRunning()) guide.StartTutorial();
    Play::Pass(0.2);
    EXPECT_EQ(Mask()->Get<engine::Image>()->Running(), distance > 0) << distance;
  }
}

// Gives the content text below something to call by name; Ring appends its argument, so rung shows
// the order of the calls.
struct TutorialBell : engine::Component {
  DESCRIBE(TutorialBell, engine::Component)
  OPERATIONS(TutorialBell, Ring)
  void Ring(std::string_view tone) { rung += tone; }
  std::string rung;
};
REGISTER_COMPONENT(TutorialBell)

TEST_F(GenericTutorialTest, CallbacksCanBeDefinedInContentFiles) {
  auto lesson = engine::Template::FromText(R"(<object name="lesson"> <Area/> <TutorialBell/>
      <GenericTutorial> <tutorialSteps element="bell" shape="RECT">
        <tutorialCallbacks type="ON_STEP_CHANGE"> <eventsToActivate target="lesson" operation="Ring" argument="end"/> </tutorialCallbacks>
        <tutorialCallbacks buttonsToActivate="bell"> <eventsToActivate target="lesson" operation="Ring" argument="tap "/> </tutorialCallbacks>
      </tutorialSteps> </GenericTutorial>
      <object name="bell"> <Area anchor="0.5 0.5" size="100 100"/> <Image/> <Button/> </object>
    </object>)",
                                           "test");
  engine::Object& made = engine::Instantiate(*lesson, &canvas.Owner());
  auto& bell = *made.Get<TutorialBell>();
  made.Child(0).Get<engine::Button>()->clicked.Add([&] { bell.Ring("button "); });
  Pass(0.2);
  // The press goes to the mask's own button, yet the bell's button hears it first. Then comes the
  // callback without a type, which waits for that button, and last the change of step, although it
  // is defined first.
  Do("press Mask/Button");
  Pass(0.2);
  EXPECT_EQ(bell.rung, "button tap end");
}

}  // namespace
