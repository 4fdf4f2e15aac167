/*
 * Checks the life of objects and components: creation by hand or from a template, callbacks,
 * references, searching, placement and destruction. Recorder components write their callbacks into
 * one shared string, which the tests take and empty step by step to compare the exact order.
 * Tickers count the callbacks of the loop instead, and errors are looked up in the log.
 */
#include "tests/engine/fixture.h"

namespace {
using namespace engine;

// Shared by all recorders, as "word:callback " for each call. It outlives the single test, so the
// fixture clears it.
std::string calls;

// Not a component itself, so that the tests can search for components by an interface they
// implement.
struct Greeter {
  virtual ~Greeter() = default;
  virtual std::string Greet() = 0;
};

// A plain struct with a reference inside, to check that copying also reaches references nested in
// a list.
struct Present {
  Ref<Object> receiver;
  DESCRIBE(Present, void, receiver)
};

class Recorder : public Component, public Greeter {
 public:
  std::string word = "r";
  // The four fields from here on hold references in different forms: to an object, to a component,
  // in a list, and in a list of structs. A copy has to redirect them all.
  Ref<Object> friendly;
  Ref<Recorder> other;
  std::vector<Ref<Object>> others;
  std::vector<Present> presents;
  DESCRIBE(Recorder, Component, word, friendly, other, others, presents)
  OPERATIONS(Recorder, Say)

  void Say(const std::string& what) { Add("say " + what); }
  std::string Greet() override { return "hello from " + word; }

  void OnCreated() override { Add("created"); }
  void OnEnabled() override { Add("enabled"); }
  void OnStart() override { Add("start"); }
  void OnDisabled() override { Add("disabled"); }
  void OnDestroyed() override { Add("destroyed"); }

 private:
  void Add(const std::string& what) { calls += word + ":" + what + " "; }
};
// Templates name this component in their text; the other components here are only added in code.
REGISTER_COMPONENT(Recorder)

class Ticker : public Component {
 public:
  int physics = 0, frames = 0, lates = 0, guis = 0;
  DESCRIBE(Ticker, Component)
  void OnPhysicsStep() override { ++physics; }
  void OnFrame() override { ++frames; }
  void OnLateFrame() override { ++lates; }
  void OnGui() override { ++guis; }
};

struct Objects : EngineTest {
  Objects() { calls.clear(); }
  std::string TakeCalls() { return std::exchange(calls, ""); }
};

TEST_F(Objects, GetLifecycleCallbacksInOrder) {
  auto made = Template::FromText(R"(<object name="top"><Recorder word="a"/>
      <object name="in"><Recorder word="b"/></object>
      <object name="off" active="false"><Recorder word="c"/></object></object>)",
                                 "test");
  EXPECT_EQ(TakeCalls(), "");
  // Active components are all created before the first is enabled, so OnEnabled can rely on the
  // others. "off" is inactive and gets no callback yet.
  Object& top = Instantiate(*made);
  EXPECT_EQ(TakeCalls(), "a:created b:created a:enabled b:enabled ");
  Frame();
  // OnStart waits for the next frame.
  EXPECT_EQ(TakeCalls(), "a:start b:start ");
  top.Find("off")->SetActive(true);
  EXPECT_EQ(TakeCalls(), "c:created c:enabled ");
  top.SetActive(false);
  top.SetActive(true);
  EXPECT_EQ(TakeCalls(), "a:disabled b:disabled c:disabled a:enabled b:enabled c:enabled ");
  Ref<Object> inner = top.Find("in");
  // References become empty at once, but the callbacks wait for the next frame. As c is destroyed
  // before its first frame, it gets no OnStart at all.
  Destroy(&top);
  EXPECT_FALSE(inner);
  EXPECT_EQ(TakeCalls(), "");
  Frame();
  EXPECT_EQ(TakeCalls(), "a:disabled b:disabled c:disabled a:destroyed b:destroyed c:destroyed ");
}

TEST_F(Objects, DestroyNowRemovesAChildAtOnce) {
  Object& parent = CreateObject("parent");
  for (int i = 0; i < 3; ++i) CreateObject("child", &parent).Add<Recorder>();
  TakeCalls();
  // Each child leaves the list that this loop walks through, and still none may be skipped.
  for (Object* child : parent.Children()) DestroyNow(child);
  EXPECT_EQ(parent.ChildCount(), 0);
  EXPECT_EQ(TakeCalls(), "r:disabled r:destroyed r:disabled r:destroyed r:disabled r:destroyed ");
  Frame();
  EXPECT_EQ(TakeCalls(), "");
}

// In the text, "in" is the path to the child and "." the object itself. In a copy, both must lead
// into the copy and not back to the prototype.
TEST_F(Objects, CopiesReferToObjectsInTheirOwnTree) {
  auto made = Template::FromText(R"(<object name="top">
      <Recorder friendly="in" other="in" others="in, .">
        <presents receiver="in"/> <presents receiver="."/> <presents receiver="in"/>
      </Recorder>
      <object name="in"><Recorder word="b" friendly="."/></object></object>)",
                                 "test");
  ASSERT_EQ(made->Problems(), 0);
  // Copies are made from the prototype as it is now, not from the text.
  made->Get<Recorder>()->word = "changed on the prototype";
  Object& copy = Instantiate(*made);
  auto* recorder = copy.Get<Recorder>();
  EXPECT_EQ(recorder->word, "changed on the prototype");
  EXPECT_EQ(recorder->friendly, copy.Find("in"));
  EXPECT_EQ(recorder->other, copy.Find("in")->Get<Recorder>());
  EXPECT_EQ(recorder->others.at(1), &copy);
  EXPECT_EQ(recorder->presents.at(0).receiver, copy.Find("in"));
  EXPECT_EQ(recorder->presents.at(1).receiver, &copy);
  EXPECT_EQ(copy.TemplateName(), "top");
  // A copy can be copied again: the reference leads to the child of the second copy, whose parent
  // still knows the name of its template.
  EXPECT_EQ(Instantiate(copy).Get<Recorder>()->friendly->Parent()->TemplateName(), "top");
}

TEST_F(Objects, AreFoundByNameTagAndType) {
  Object& a = CreateObject("a");
  Object& b = CreateObject("b", &a);
  b.Add<Recorder>().word = "b";
  b.SetTag("Player");
  EXPECT_EQ(a.GetInChildren<Greeter>()->Greet(), "hello from b");
  // Get() looks at the object alone, GetInChildren() also below it.
  EXPECT_EQ(a.Get<Greeter>(), nullptr);
  EXPECT_EQ(FindFirst<Greeter>(), b.Get<Recorder>());
  EXPECT_EQ(FindObject("b"), &b);
  EXPECT_EQ(FindTagged("Player"), &b);
  b.SetName("c");
  EXPECT_EQ(FindObject("b"), nullptr);
  // This hides b too, though b itself was not changed; only Search::All still finds it.
  a.SetActive(false);
  EXPECT_EQ(FindTagged("Player"), nullptr);
  EXPECT_EQ(a.GetInChildren<Greeter>(), nullptr);
  EXPECT_NE(a.GetInChildren<Greeter>(Search::All), nullptr);
  // Send() calls an operation by its name, even on a hidden object, and returns false if there is
  // none of that name.
  EXPECT_TRUE(b.Send("Say", "hi"));
  EXPECT_FALSE(b.Send("Shout"));
  EXPECT_NE(calls.find("b:say hi"), std::string::npos);
}

TEST_F(Objects, KeepTheirWorldPositionWhenReparented) {
  Object& a = CreateObject("a");
  a.SetPosition({1, 2, 3});
  a.SetAngles({0, 90, 0});
  a.SetLocalScale(vec3(2));
  Object& b = CreateObject("b");
  b.SetPosition({5, 5, 5});
  b.SetParent(&a);
  EXPECT_LT(glm::distance(b.Position(), vec3(5, 5, 5)), 1e-4f);
  // The parent is twice as large, so the local scale must have become a half.
  EXPECT_LT(glm::distance(b.Scale(), vec3(1)), 1e-4f);
  b.SetParent(nullptr);
  b.SetParent(&a, Placement::KeepLocal);
  // The local position (5, 5, 5) is doubled to (10, 10, 10), turned by 90 degrees around y to (10,
  // 10, -10) and then moved by (1, 2, 3).
  EXPECT_LT(glm::distance(b.Position(), vec3(1 + 10, 2 + 10, 3 - 10)), 1e-4f);
  a.SetParent(&b);
  EXPECT_EQ(a.Parent(), nullptr) << "an object can't be moved below its own child";
}

TEST_F(Objects, GetFrameCallbacksAtEveryTimeScale) {
  auto& ticker = CreateObject("t").Add<Ticker>();
  Pass(1);
  EXPECT_EQ(ticker.physics, 50);
  EXPECT_EQ(ticker.frames, 60);
  Clock::SetScale(0);
  // At scale 0 the physics stands still, while frames and the GUI go on, so that a paused game can
  // still show a menu.
  Pass(1);
  EXPECT_EQ(ticker.physics, 50);
  EXPECT_EQ(ticker.guis, 120);
  Clock::SetScale(0.5);
  Pass(1);
  EXPECT_EQ(ticker.physics, 100) << "there are 50 steps in a real second, but they are shorter";
  // The three seconds count as 1 + 0 + 0.5.
  EXPECT_NEAR(Clock::Time(), 1.5, 1e-6);
  ticker.SetEnabled(false);
  Pass(1);
  // 3 * 60 from the seconds before; the disabled second adds none.
  EXPECT_EQ(ticker.lates, 180);
}

// Fails in each frame by using an empty reference, which throws.
class Thrower : public Component {
 public:
  DESCRIBE(Thrower, Component)
  void OnFrame() override { Ref<Object>()->SetActive(false); }
};

TEST_F(Objects, AnExceptionInACallbackDoesntStopOthers) {
  CreateObject("bad").Add<Thrower>();
  auto& ticker = CreateObject("good").Add<Ticker>();
  Frame();
  EXPECT_EQ(ticker.frames, 1);
  // The message begins with the name of the component that threw.
  EXPECT_NE(log.find("Thrower: Used a reference to nothing"), std::string::npos) << log;
}

TEST_F(Objects, ErrorsInTemplatesAreReportedWithFileAndLine) {
  // The message only has to occur in the log. The last case expects no more than file and line,
  // which leaves the wording of the syntax error open.
  struct Case {
    const char *text, *message;
  } cases[] = {
      {"<object>\n<Recorder wrod=\"x\"/></object>", "x.xml:2: Recorder has no field \"wrod\""},
      {"<object>\n\n<Recordre/></object>", "x.xml:3: unknown component \"Recordre\""},
      {"<object position=\"1 2\"/>", "x.xml:1: position=\"1 2\" can't be read"},
      {"<object layer=\"Mops\"/>", "x.xml:1: unknown layer \"Mops\""},
      {"<object>\n<Recorder friendly=\"gone\"/></object>",
       "x.xml:2: no object at the path \"gone\""},
      {"<object name=\"a\"", "x.xml:1: "},
  };
  for (const auto& [text, message] : cases) {
    // Otherwise a message from an earlier case could satisfy this one.
    log.clear();
    Template::FromText(text, "x.xml");
    EXPECT_NE(log.find(message), std::string::npos) << log;
  }
}

}  // namespace
