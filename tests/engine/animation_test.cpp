/*
 * Checks that curves are read, evaluated and printed correctly, and that animators run states,
 * transitions, clips and callbacks as their controller texts say. The animator tests build a
 * figure with a child named "arm", give it a controller parsed from inline text, advance the loop
 * by chosen frame times, and compare the state name, the pose of the arm and the global string
 * `calls`. Components and state behaviours defined here append to that string, so one comparison
 * checks which callbacks ran and in what order.
 */
#include "engine/animation/animator.h"
#include "tests/engine/fixture.h"

namespace {
using namespace engine;

// ---- Curves -------------------------------------------------------------------------------------

Curve Read(std::string_view text) {
  ReadContext context("test", "");
  Curve curve;
  EXPECT_TRUE(Value<Curve>::Read(text, curve, context)) << text;
  return curve;
}

// A key is time, value, incoming tangent and outgoing tangent; with the tangents left out, the
// curve chooses them. In the looped cases the keys span 2 units from time 1, so 4.5 lies 3.5 after
// the start, which wraps to 1.5 and gives the value at time 2.5.
TEST(Curves, InterpolateBetweenKeys) {
  struct Case {
    const char* keys;
    float time, value;
  } cases[] = {
      {"0 0, 0.5 1, 1 0", 0.25f, 0.5f},
      {"0 0, 0.5 1, 1 0", 0.125f, 0.15625f},  // 3t^2 - 2t^3 at t = 1/4
      {"0 0, 0.5 1, 1 0", 7, 0},
      {"0 3, 1 0", -1, 3},
      {"0 0 1 1, 2 2 1 1", 0.5f, 0.5f},        // the tangents of a straight line
      {"0 0 0 4, 2 0 4 0", 1, 0},              // the tangents cancel each other out
      {"0 0 0 4, 2 0 0 0", 1, 1},              // 2 * 4 * (1/8) from the first tangent
      {"0 5 inf inf, 1 7", 0.999f, 5},         // the value holds until the next key
      {"0 5 inf inf, 1 7", 1, 7},              //
      {"1 0 1 1, 3 2 1 1, loop", 4.5f, 1.5f},  // half a unit before the end of the second pass
      {"1 0 1 1, 3 2 1 1, loop", 0.5f, 1.5f},  //
      {"0 0, 1 0, 1 8, 2 8", 1, 8},            // two keys at the same time make a jump
      {"0 0, 1 1, 2 2, 3 2, 4 0", 2.7f, 2},    // doesn't overshoot the keys
      {"", 1, 0},
  };
  for (const auto& [keys, time, value] : cases)
    EXPECT_FLOAT_EQ(Read(keys).At(time), value) << keys << " at " << time;
}

// The terrain generator rounds the values of such a curve to whole blocks.
TEST(Curves, EaseMatchesTheSmoothstepFormula) {
  Curve ease = Curve::Ease(0, 0, 70, 70);
  for (int height = 0; height < 80; ++height) {
    double u = std::min(height / 70.0, 1.0);
    EXPECT_EQ(RoundToInt(ease.At(static_cast<float>(height))),
              std::nearbyint(70 * (3 * u * u - 2 * u * u * u)))
        << height;
  }
}

TEST(Curves, PrintedTextReadsBackAsTheSameCurve) {
  for (const char* text : {"0 0, 0.1 1, 0.7 -3", "0 1 0 inf, 2 3 -0.5 1, loop", ""})
    EXPECT_EQ(Read(Value<Curve>::Print(Read(text))), Read(text)) << text;
  ReadContext context("test", "");
  // The target starts with a recognisable value, because a failed read must leave it as it was.
  // The bad texts are a key without a value, one with a single tangent, one with a word for a
  // number, and keys that go back in time.
  Curve untouched = Curve::Line(0, 2, 1, 1), curve = untouched;
  for (const char* bad : {"1", "0 1 2", "0 x", "1 0, 0 1"})
    EXPECT_FALSE(Value<Curve>::Read(bad, curve, context)) << bad;
  EXPECT_EQ(curve, untouched);
}

// ---- Animators ----------------------------------------------------------------------------------

std::string calls;

class Lamp : public Component {
 public:
  Color color;
  float power = 1;
  int step = 0;
  DESCRIBE(Lamp, Component, color, power, step)
  OPERATIONS(Lamp, Hear)
  void Hear(const std::string& argument) { calls += argument + " "; }
};
REGISTER_COMPONENT(Lamp)

/// Records its callbacks in `calls`.
class StateRecorder : public StateBehaviour {
 public:
  std::string word;
  DESCRIBE(StateRecorder, StateBehaviour, word)
  void OnEnter(Animator&, float time) override { Record("enter", time); }
  void OnUpdate(Animator&, float time) override { Record("at", time); }
  void OnExit(Animator&, float time) override { Record("exit", time); }

 private:
  void Record(const char* call, float time) { calls += Join(word, " ", call, " ", time, "; "); }
};
REGISTER_COMPONENT(StateRecorder)

/// Jumps to another time of the clip when its state is entered.
class Seeker : public StateBehaviour {
 public:
  DESCRIBE(Seeker, StateBehaviour)
  void OnEnter(Animator& animator, float) override { animator.Play(animator.StateName(), 0.75f); }
};
REGISTER_COMPONENT(Seeker)

/// Stops the animator from within one of its callbacks, in the way that `how` names.
class Stopper : public StateBehaviour {
 public:
  std::string how;
  DESCRIBE(Stopper, StateBehaviour, how)
  void OnUpdate(Animator& animator, float) override {
    // No separator follows, so the text runs into what the next recorder adds, as in "off exit
    // 0.1; ".
    calls += how;
    if (how == "off") animator.Owner().SetActive(false);
    if (how == "controller") animator.controller = nullptr;
    // Destruction is deferred, so `animator` can still be used below, and a behaviour after this
    // one still gets its update.
    if (how == "destroy") Destroy(&animator);
    animator.SetTrigger("any");
  }
};
REGISTER_COMPONENT(Stopper)

struct Animators : EngineTest {
  Animators() {
    calls.clear();
    CreateObject("arm", &figure).SetPosition({1, 2, 3});
  }
  std::shared_ptr<Controller> MakeController(const std::string& inside) {
    // No line break is added before `inside`, so line numbers in error messages, such as "test:2",
    // count from its first line.
    return Controller::FromText("<controller>" + inside + "</controller>", "test");
  }
  void Use(const std::string& inside) { animator.controller = MakeController(inside); }
  vec3 Arm() { return figure.Find("arm")->LocalPosition(); }
  void Step(double seconds) { Loop::Frame(seconds); }
  std::string TakeCalls() { return std::exchange(calls, ""); }

  Object& figure = CreateObject("figure");
  Animator& animator = figure.Add<Animator>();
};

TEST_F(Animators, TransitionsFollowParametersAndTriggers) {
  Use(R"(<trigger name="jump"/> <bool name="walking"/> <float name="pace" value="1"/>
         <any><to state="Jump" when="jump"/></any>
         <state name="Idle"><to state="Walk" when="walking, pace above 0.5" fade="0.5"/></state>
         <state name="Walk"><to state="Idle" when="not walking"/></state>
         <state name="Jump"><to state="Idle"/></state>)");
  Step(0.1);
  EXPECT_EQ(animator.StateName(), "Idle");
  animator.SetFloat("pace", 0.2f);
  animator.SetBool("walking", true);
  Step(0.1);
  EXPECT_EQ(animator.StateName(), "Idle");
  animator.SetFloat("pace", 1);
  Step(0.1);
  EXPECT_EQ(animator.StateName(), "Walk");
  EXPECT_TRUE(animator.IsInTransition());
  Pass(0.6);
  EXPECT_FALSE(animator.IsInTransition());
  animator.SetTrigger("jump");
  Step(0.1);
  EXPECT_EQ(animator.StateName(), "Jump");
  // Jump has no clip and counts as one second long. Its transition has no condition and waits for
  // that end: 0.9 is too early, 1.1 is past it.
  Step(0.9);
  EXPECT_EQ(animator.StateName(), "Jump");
  Step(0.2);
  EXPECT_EQ(animator.StateName(), "Idle") << "it returns at the end, and the trigger is consumed";
  animator.SetTrigger("jump");
  // Without the reset, the transition from any state would lead back to Jump. With it, Idle's own
  // conditions, which still hold, lead to Walk.
  animator.ResetTrigger("jump");
  Step(0.1);
  EXPECT_EQ(animator.StateName(), "Walk");
}

// Times are in passes of the clip, not in seconds, and they keep counting past 1 when it loops. A
// pace of 2 over a length of 2 makes one pass per second, so the steps of 0.5 and 1 give 0.5 and
// 1.5.
TEST_F(Animators, StateBehavioursGetEnterUpdateAndExit) {
  Use(R"(<trigger name="go"/> <float name="pace" value="2"/>
         <state name="A" speedBy="pace">
           <clip length="2" loop="true"/>
           <StateRecorder word="a"/> <to state="B" when="go"/>
         </state>
         <state name="B"><StateRecorder word="b"/><to state="A"/></state>)");
  // A frame of no length enters the start state but sends no update.
  Step(0);
  EXPECT_EQ(TakeCalls(), "a enter 0; ");
  Step(0.5);
  Step(1);
  EXPECT_EQ(TakeCalls(), "a at 0.5; a at 1.5; ");
  animator.SetTrigger("go");
  Step(0.25);
  EXPECT_EQ(TakeCalls(), "a at 1.75; a exit 1.75; b enter 0; ");
  // Without a looping clip the time stops at 1, and the 2 seconds left over aren't passed on to A,
  // which enters at 0.
  Step(3);
  EXPECT_EQ(TakeCalls(), "b at 1; b exit 1; a enter 0; ");
  animator.Play("B", 0.5f);
  figure.SetActive(false);
  EXPECT_EQ(TakeCalls(), "a exit 0; b enter 0.5; b exit 0.5; ");
}

// Events are listed out of order but must arrive in order of time, and one that no component
// answers is skipped. The final long frame could cover five more passes, yet the transition after
// 3 ends the state, so just passes two and three are reported.
TEST_F(Animators, ClipEventsAreSentOncePerPass) {
  figure.Add<Lamp>();
  Use(R"(<state name="A"><clip length="1" loop="true">
           <event at="1" call="Hear" argument="end"/> <event at="0" call="Hear" argument="start"/>
           <event at="0.5" call="Hear" argument="middle"/> <event at="0.5" call="Nobody"/>
         </clip><to state="B" after="3"/></state>
         <state name="B"/>)");
  Step(0);
  for (int i = 0; i < 8; ++i) Step(0.125);
  EXPECT_EQ(TakeCalls(), "start middle end ");
  Step(5);
  EXPECT_EQ(TakeCalls(), "start middle end start middle end ")
      << "the transition is taken after the third pass";
}

TEST_F(Animators, AnimatedPartsReturnToTheirRestPose) {
  auto& lamp = figure.Find("arm")->Add<Lamp>();
  lamp.power = 7;
  // Position keys are offsets from the rest pose, while the lamp's fields are set outright. The
  // clip also names an object and a component that don't exist here, which must be ignored.
  Use(R"(<trigger name="go"/>
         <state name="Rest"><to state="Up" when="go"/></state>
         <state name="Up"><clip length="1">
           <object name="arm" position.y="0 0, 1 4" rotation="0 0 0, 0 90 0" scale="0 1, 1 2">
             <Lamp color="#000000, #FF000080" power="0 1 0 2, 1 3 2 0" step="0, 9"/>
           </object>
           <object name="nobody" position.y="3"/>
           <object name="arm"> <Animator speed="2"/> </object>
         </clip><to state="Rest" after="1" fade="1"/></state>)");
  animator.SetTrigger("go");
  // This frame only takes the transition: Up starts at time 0, so the next 0.5 seconds lead to its
  // middle, where y is 2 + 2 = 4 and power is 1 + 2 * 0.5 = 2.
  Step(0.1);
  Step(0.5);
  EXPECT_EQ(Arm(), vec3(1, 4, 3));
  EXPECT_NEAR(figure.Find("arm")->Angles().y, 45, 1e-3);
  EXPECT_EQ(figure.Find("arm")->LocalScale(), vec3(1.5f));
  EXPECT_NEAR(lamp.color.r, 0.5f, 1e-6);
  EXPECT_FLOAT_EQ(lamp.power, 2);
  EXPECT_EQ(lamp.step, 4) << "4.5, halves to even";
  Step(0.5);
  EXPECT_EQ(Arm(), vec3(1, 6, 3));
  Step(0.5);
  EXPECT_EQ(Arm(), vec3(1, 4, 3)) << "half-way back";
  Step(0.6);
  EXPECT_EQ(Arm(), vec3(1, 2, 3));
  EXPECT_EQ(figure.Find("arm")->LocalRotation(), NoTurn);
  EXPECT_EQ(lamp.power, 7);
  figure.Find("arm")->SetLocalPosition({5, 5, 5});
  Step(0.1);
  EXPECT_EQ(Arm(), vec3(5)) << "the animator doesn't write a part that no state animates";
}

// Moves the arm by one unit per second along x. Its rest position is 1, so x is 1 + the time
// played, up to 2.
constexpr auto Rise = R"(<state name="Rise"><clip length="1">
    <object name="arm" position.x="0 0 1 1, 1 1 1 1"/> </clip></state>)";

TEST_F(Animators, StopWhileTheGameIsPausedUnlessUnscaled) {
  Use(Rise);
  Clock::SetScale(0);
  Step(0.5);
  EXPECT_EQ(Arm().x, 1);
  animator.unscaled = true;
  // At half speed, 0.5 seconds move the arm by 0.25. The frame while disabled adds nothing, and
  // the last one continues from 1.25 instead of starting over.
  animator.speed = 0.5f;
  Step(0.5);
  EXPECT_FLOAT_EQ(Arm().x, 1.25f);
  animator.SetEnabled(false);
  Step(0.5);
  animator.SetEnabled(true);
  Step(0.5);
  EXPECT_FLOAT_EQ(Arm().x, 1.5f) << "a disabled animator keeps its pose";
}

TEST_F(Animators, RestartWhenTheirObjectIsActivated) {
  Use(Rise);
  Step(0.5);
  EXPECT_FLOAT_EQ(Arm().x, 1.5f);
  figure.SetActive(false);
  EXPECT_FLOAT_EQ(Arm().x, 1);
  // A new arm takes the old one's place while the figure is inactive, so on activation the
  // animator has to look its parts up again and take 9 as the rest position.
  DestroyNow(figure.Find("arm"));
  CreateObject("arm", &figure).SetLocalPosition({9, 0, 0});
  figure.SetActive(true);
  Step(0.25);
  EXPECT_FLOAT_EQ(Arm().x, 9.25f);
  DestroyNow(figure.Find("arm"));
  Step(0.25);
}

TEST_F(Animators, ReplacingTheControllerKeepsParametersOfTheSameName) {
  Use(std::string(R"(<bool name="walking"/><trigger name="go"/>)") + Rise);
  auto before = animator.controller;
  animator.SetBool("walking", true);
  Step(0.5);
  Use(R"(<bool name="walking"/><state name="Dance"><StateRecorder word="dance"/></state>)");
  // No frame has passed since the controller was replaced, so these checks show that the
  // parameter, the new start state and the rest pose are in place at once.
  EXPECT_TRUE(animator.GetBool("walking"));
  EXPECT_EQ(animator.StateName(), "Dance");
  EXPECT_EQ(Arm().x, 1);
  animator.controller = before;
  Step(0.5);
  EXPECT_FLOAT_EQ(Arm().x, 1.5f);
  EXPECT_EQ(TakeCalls(), "dance enter 0; dance exit 0; ");
  animator.controller = nullptr;
  Step(0.1);
  EXPECT_EQ(Arm().x, 1);
  EXPECT_EQ(animator.StateName(), "");
}

TEST_F(Animators, AnExtendedControllerKeepsItsTransitions) {
  Resources::MountContent();
  animator.controller = Controller::FromText(R"(
      <controller like="figures/four-legs/motion">
        <state name="Idle"> <clip length="1" loop="true"> <object name="arm" position.y="5"/> </clip> </state>
      </controller>)",
                                             "test");
  Step(0.1);
  // The constant curve adds 5 to the rest height of 2. The parameter and the transition to Walk
  // come from the extended controller, as the text above has neither.
  EXPECT_EQ(Arm(), vec3(1, 7, 3));
  animator.SetBool("walking", true);
  Step(0.1);
  EXPECT_EQ(animator.StateName(), "Walk");
  EXPECT_FALSE(Controller::FromText("<controller like='nobody'/>", "test"));
  EXPECT_NE(log.find("test:1: no resource \"nobody\""), log.npos) << log;
  log.clear();
}

TEST_F(Animators, IgnoreUnknownParametersAndStates) {
  // The first round runs without a controller, the second with one that lacks these names; Use at
  // the end of the body makes the difference.
  for (int round = 0; round < 2; ++round) {
    animator.SetTrigger("x");
    animator.SetBool("x", true);
    animator.SetInt("x", 3);
    animator.Play("x");
    EXPECT_EQ(animator.GetInt("x"), 0);
    EXPECT_FALSE(animator.HasParameter("x"));
    EXPECT_EQ(animator.ClipLength("x"), 0);
    Step(0.1);
    Use(Rise);
  }
  EXPECT_EQ(animator.ClipLength("Rise"), 1);
  EXPECT_EQ(log, "");
}

TEST_F(Animators, BehavioursMayChangeTheStateOrStopTheAnimator) {
  Use(std::string(Rise) + "<state name='S'><clip length='2'/><Seeker/></state>");
  animator.Play("S");
  EXPECT_FLOAT_EQ(animator.NormalizedTime(), 0.75f);
  animator.controller = nullptr;
  std::pair<const char*, const char*> cases[] = {{"off", " enter 0; off exit 0.1; "},
                                                 {"controller", " enter 0; controller exit 0.1; "},
                                                 {"destroy", " enter 0; destroy at 0.1; "}};
  for (auto [how, expected] : cases) {
    Use(Join("<state name='S'><Stopper how='", how, "'/><StateRecorder word=''/></state>"));
    Step(0.1);
    EXPECT_EQ(TakeCalls(), expected);
    // After "destroy" the reference `animator` is dangling, so this must be the last case and the
    // loop has to end before the reference is used.
    if (!figure.Get<Animator>()) break;
    // Clearing the controller before activating the figure keeps the old behaviours from being
    // entered again.
    animator.controller = nullptr;
    figure.SetActive(true);
  }
}

TEST_F(Animators, ErrorsInControllersAreReportedWithFileAndLine) {
  struct Case {
    const char *text, *message;
  } cases[] = {
      {"\n<state name='A' clip='none'/>", "test:2: no resource \"none\""},
      {"\n<state name='A'><to state='B'/></state>", "test:2: no state \"B\""},
      {"<state name='A'>\n<to state='A' when='not b'/></state>", "test:2: no parameter \"b\""},
      {"<int name='a'/>\n<any><to state='A' when='a above x'/></any>", "\"a above x\""},
      {"<state name='A'>\n<Tellar/></state>", "test:2: unknown behaviour \"Tellar\""},
      {"<state name='A'>\n<StateRecorder wrod='x'/></state>",
       "test:2: StateRecorder has no field \"wrod\""},
      {"<state name='A'><clip length='1'>\n<object positoin='1'/></clip></state>",
       "test:2: object has no \"positoin\""},
      {"<state name='A'><clip length='1'><object>\n<Lamp color.x='1' colour='1'/></object></clip>"
       "</state>",
       "test:2: Lamp has no \"colour\""},
      {"<state name='A'>\n<clip length='1'><object scale='0 1, x'/></clip></state>",
       "test:2: scale=\"0 1, x\" can't be read"},
      {"<state name='A'>\n<clip/></state>", "test:2: a clip needs a length"},
  };
  for (const auto& [text, message] : cases) {
    log.clear();
    Use(text);
    Step(0.1);
    EXPECT_NE(log.find(message), std::string::npos) << text << "\n" << log;
  }
}

TEST_F(Animators, AllAnimationFilesOfTheGameLoadWithoutErrors) {
  Resources::MountContent();
  // The log would also stay empty if no file were found, hence the checks for results.
  EXPECT_FALSE(LoadAll<Clip>("").empty());
  EXPECT_FALSE(LoadAll<Controller>("").empty());
  EXPECT_EQ(log, "");
}

}  // namespace
