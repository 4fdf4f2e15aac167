/*
 * Runs coroutines on a component and checks when they continue. Each routine appends to `calls`,
 * so the string shows which steps ran and in what order. The tests start routines with
 * StartRoutine, let game time go by with Pass or Frame, and compare the string.
 */
#include "tests/engine/fixture.h"

namespace {
using namespace engine;

class Host : public Component {
 public:
  std::string calls;
  DESCRIBE(Host, Component)

  Routine Twice(std::string word) {
    calls += word;
    co_await Seconds(1);
    calls += word;
  }
  Routine Nested() {
    co_await Twice("a");
    // Nothing ends without waiting, so awaiting it costs no frame.
    co_await Nothing();
    calls += "b";
  }
  Routine Nothing() { co_return; }
  Routine Fails() {
    // Waits first, so that the exception is thrown while the game loop runs and not inside
    // StartRoutine.
    co_await NextFrame();
    throw std::runtime_error("broken");
  }
  Routine CatchesInner() {
    try {
      // An exception in an awaited routine comes out of the co_await of the routine that waits for
      // it.
      co_await Fails();
    } catch (const std::exception&) {
      calls += "caught";
    }
  }
  Routine StopsItself() {
    co_await NextFrame();
    // Stopping doesn't interrupt the code that is running. It goes on to the next wait, so x is
    // still added but y is not.
    StopRoutines();
    calls += "x";
    co_await NextFrame();
    calls += "y";
  }
  Routine Waits(Wait wait, std::string word) {
    co_await wait;
    calls += word;
  }
};

struct Routines : EngineTest {
  Host& host = CreateObject("host").Add<Host>();
};

TEST_F(Routines, StartAtOnceAndRunUntilTheirFirstWait) {
  auto running = host.StartRoutine(host.Nested());
  EXPECT_EQ(host.calls, "a");
  Pass(0.5);
  EXPECT_TRUE(running.Running());
  Pass(0.6);
  EXPECT_EQ(host.calls, "aab");
  EXPECT_FALSE(running.Running());
}

TEST_F(Routines, WaitForGameTimeRealTimeFramesOrSteps) {
  // With a scale of 0 neither game time nor physics moves, so only the waits for real time and for
  // the end of the frame can finish.
  Clock::SetScale(0);
  host.StartRoutine(host.Waits(Seconds(0.1), "game"));
  host.StartRoutine(host.Waits(RealSeconds(0.1), "real "));
  host.StartRoutine(host.Waits(EndOfFrame(), "end "));
  host.StartRoutine(host.Waits(NextPhysicsStep(), "step "));
  Frame();
  EXPECT_EQ(host.calls, "end ");
  Pass(0.2);
  EXPECT_EQ(host.calls, "end real ");
  Clock::SetScale(1);
  Pass(0.2);
  EXPECT_EQ(host.calls, "end real step game");
}

TEST_F(Routines, EndWhenTheirObjectIsDeactivatedOrDestroyed) {
  host.StartRoutine(host.Twice("a"));
  host.SetEnabled(false);
  Pass(1.1);
  EXPECT_EQ(host.calls, "aa") << "the routines of a disabled component go on";
  host.StartRoutine(host.Twice("b"));
  host.Owner().SetActive(false);
  host.Owner().SetActive(true);
  Pass(1.1);
  // The second b is missing: activating the object again doesn't bring back its routines.
  EXPECT_EQ(host.calls, "aab");
  host.StartRoutine(host.Twice("c"));
  Destroy(&host.Owner());
  // Runs past the moment at which the routine would have continued. The host is gone, so its
  // string can't be read any more.
  Pass(1.1);
}

TEST_F(Routines, AnExceptionEndsOnlyItsOwnRoutine) {
  host.StartRoutine(host.Fails());
  host.StartRoutine(host.Twice("a"));
  host.StartRoutine(host.CatchesInner());
  Pass(1.1);
  // The first a comes at once, the exception is caught one frame later, and the last a follows
  // after a second.
  EXPECT_EQ(host.calls, "acaughta");
  EXPECT_NE(log.find("broken"), std::string::npos);
}

TEST_F(Routines, CanStopThemselves) {
  host.StartRoutine(host.StopsItself());
  Pass(0.1);
  EXPECT_EQ(host.calls, "x");
}

}  // namespace
