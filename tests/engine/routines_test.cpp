#include "tests/engine/fixture.h"

namespace {
using namespace engine;

class Host : public Component {
 public:
  std::string said;
  DESCRIBE(Host, Component)

  Routine Twice(std::string word) {
    said += word;
    co_await Seconds(1);
    said += word;
  }
  Routine Nested() {
    co_await Twice("a");
    co_await Nothing();
    said += "b";
  }
  Routine Nothing() { co_return; }
  Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("broken");
  }
  Routine CatchesInner() {
    try {
      co_await Fails();
    } catch (const std::exception&) {
      said += "caught";
    }
  }
  Routine StopsItself() {
    co_await NextFrame();
    StopRoutines();
    said += "x";
    co_await NextFrame();
    said += "y";
  }
  Routine Waits(Wait wait, std::string word) {
    co_await wait;
    said += word;
  }
};

struct Routines : EngineTest {
  Host& host = CreateObject("host").Add<Host>();
};

TEST_F(Routines, RunToTheirFirstWaitAtOnce) {
  auto running = host.StartRoutine(host.Nested());
  EXPECT_EQ(host.said, "a");
  Pass(0.5);
  EXPECT_TRUE(running.Running());
  Pass(0.6);
  EXPECT_EQ(host.said, "aab");
  EXPECT_FALSE(running.Running());
}

TEST_F(Routines, WaitOnTheClockTheyName) {
  Clock::SetScale(0);
  host.StartRoutine(host.Waits(Seconds(0.1), "game"));
  host.StartRoutine(host.Waits(RealSeconds(0.1), "real "));
  host.StartRoutine(host.Waits(EndOfFrame(), "end "));
  host.StartRoutine(host.Waits(NextPhysicsStep(), "step "));
  Frame();
  EXPECT_EQ(host.said, "end ");
  Pass(0.2);
  EXPECT_EQ(host.said, "end real ");
  Clock::SetScale(1);
  Pass(0.2);
  EXPECT_EQ(host.said, "end real step game");
}

TEST_F(Routines, EndWithTheirOwner) {
  host.StartRoutine(host.Twice("a"));
  host.SetEnabled(false);
  Pass(1.1);
  EXPECT_EQ(host.said, "aa") << "a component that is switched off goes on waiting";
  host.StartRoutine(host.Twice("b"));
  host.Owner().SetActive(false);
  host.Owner().SetActive(true);
  Pass(1.1);
  EXPECT_EQ(host.said, "aab");
  host.StartRoutine(host.Twice("c"));
  Destroy(&host.Owner());
  Pass(1.1);
}

TEST_F(Routines, FailAlone) {
  host.StartRoutine(host.Fails());
  host.StartRoutine(host.Twice("a"));
  host.StartRoutine(host.CatchesInner());
  Pass(1.1);
  EXPECT_EQ(host.said, "acaughta");
  EXPECT_NE(log.find("broken"), std::string::npos);
}

TEST_F(Routines, MayStopThemselves) {
  host.StartRoutine(host.StopsItself());
  Pass(0.1);
  EXPECT_EQ(host.said, "x");
}

}  // namespace
