// The test-script command `fumble`, which presses random keys and buttons to find faults (a monkey
// test).
#include <optional>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random_sequence.h"
#include "engine/core/values.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/walkthrough/check.h"
#include "engine/walkthrough/command.h"

namespace engine {
namespace {

constexpr Key UsualKeys[] = {Key::W,         Key::A,           Key::S, Key::D,     Key::Space,
                             Key::LeftShift, Key::LeftControl, Key::E, Key::Escape};

// Remembers what it holds down, so that a later act can release it and LetGo can undo the rest.
class Fumbler {
 public:
  void Act() {
    // One draw from 0 to 99 picks the kind of act, and each bound is the sum of the shares so far:
    // 45 % keys, 15 % mouse buttons, 18 % mouse moves, 16 % fingers, 2 % wheel, 1 % text, 1 %
    // window size and 2 % focus.
    int act = Below(100);
    if (act < 45)
      Toggle(keys_, Below(2) ? UsualKeys[Below(std::size(UsualKeys))]
                             : NamedValues(Key())[Below(EnumeratorsOfKey.size())].value);
    else if (act < 60)
      Toggle(buttons_, static_cast<MouseButton>(Below(3)));
    else if (act < 78)
      Devices::TurnMouse({Below(600) - 300, Below(400) - 200});
    else if (act < 94)
      Touch(Below(4));
    else if (act < 96)
      Devices::TurnWheel({0, Below(5) - 2});
    else if (act < 97)
      Devices::Type("a\xC3\xA9 ");
    else if (act < 98)
      Window::SetSize(200 + Below(600), 150 + Below(400));
    else
      Devices::Focus(focused_ = !focused_);
  }
  // Draws from 0 up to but not including `end`. The results index arrays, so `end` itself must not
  // come up.
  static int Below(std::size_t end) { return Random::Range(0, static_cast<int>(end)); }

  // Leaves the lists as they are, so it has to be the last call on a Fumbler.
  void LetGo() {
    for (Key key : keys_) Devices::Release(key);
    for (MouseButton button : buttons_) Devices::Release(button);
    for (int finger : fingers_) Devices::Lift(finger);
    Devices::Focus(true);
  }

 private:
  template <class Thing>
  void Toggle(std::vector<Thing>& held, Thing thing) {
    // Holds at most three keys or buttons at a time, because the game does little while many are
    // held.
    if (std::erase(held, thing) || held.size() > 2) return Devices::Release(thing);
    held.push_back(thing);
    Devices::Press(thing);
  }
  void Touch(int finger) {
    // A finger that is up always comes down. One that is down lifts in two of three cases and
    // otherwise moves; it was erased first, so it isn't listed twice.
    if (std::erase(fingers_, finger) && Below(3) > 0) return Devices::Lift(finger);
    fingers_.push_back(finger);
    Devices::Touch(finger, {Below(Window::Width()), Below(Window::Height())});
  }

  std::vector<Key> keys_;
  std::vector<MouseButton> buttons_;
  std::vector<int> fingers_;
  bool focused_ = true;
};

// The list is built on first use, because checks in other .cpp files may register before this
// file's globals exist.
std::vector<Check::Run>& Checks() {
  static std::vector<Check::Run> checks;
  return checks;
}

std::string FindProblem() {
  for (const auto& run : Checks())
    if (std::string problem = run(); !problem.empty()) return problem;
  return "";
}

std::string Fumble(const Words& words) {
  constexpr double CheckInterval = 0.5;  // the simulated seconds between two searches for problems
  if (words.Count() > 1) RunCommand("seed " + words[1]);
  Fumbler hands;
  std::string problem;
  double past = 0, nextAct = 0, nextCheck = 0;
  for (; past < words.Number(0) && !Loop::Quitting(); past += FrameSeconds) {
    if (past >= nextAct) {
      hands.Act();
      // The next act follows 0 to 19 frames later; 0 and 1 both mean the next frame.
      nextAct = past + Fumbler::Below(20) * FrameSeconds;
    }
    Loop::Frame(FrameSeconds);
    if (past < nextCheck || Loop::Quitting()) continue;
    nextCheck += CheckInterval;
    // A problem counts only if two checks in a row find it, because it may be a passing state.
    const std::string before = std::exchange(problem, FindProblem());
    // The texts must match too: a message with a changing number in it, such as a position, counts
    // as a new problem at each check.
    if (problem.empty() || problem != before) continue;
    // Lets go before throwing, because `try` can catch the error and the script then goes on.
    hands.LetGo();
    throw std::runtime_error(Join(problem, ", after ", RoundToInt(float(past)), " s"));
  }
  if (!Loop::Quitting()) hands.LetGo();
  return Join(RoundToInt(float(past)), Loop::Quitting() ? " s, then it was closed" : " s");
}

const Command seed("seed", "NUMBER: from here on chance is the same in each run",
                   [](const Words& words) {
                     // Static, so that the sequence outlives the command; a second `seed` replaces
                     // it.
                     static std::optional<Random::Sequence> sequence;
                     sequence.emplace(static_cast<std::uint32_t>(words.Number(0)));
                     return "";
                   });
const Command fumble("fumble",
                     "SECONDS [SEED]: presses anything at any time, and fails when a check does; "
                     "tells for how long the game went on",
                     Fumble);
// Looks just once, so unlike `fumble` it also reports a passing state.
const Command check("check", "what is wrong with the game now, or nothing",
                    [](const Words&) { return FindProblem(); });

}  // namespace

Check::Check(Run run) { Checks().push_back(std::move(run)); }

}  // namespace engine
