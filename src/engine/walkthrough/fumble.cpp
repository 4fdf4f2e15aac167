// Somebody who presses anything at any time: what breaks by that, breaks.
#include <random>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/values.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/walkthrough/command.h"

namespace engine {
namespace {

class Fumbler {
 public:
  explicit Fumbler(unsigned seed) : random_(seed) {}

  void Act() {
    int act = Below(100);
    if (act < 45)
      Toggle(keys_, NamedValues(Key())[Below(EnumeratorsOfKey.size())].value);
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
  int Below(std::size_t end) { return static_cast<int>(random_() % end); }

  void LetGo() {
    for (Key key : keys_) Devices::Release(key);
    for (MouseButton button : buttons_) Devices::Release(button);
    for (int finger : fingers_) Devices::Lift(finger);
    Devices::Focus(true);
  }

 private:
  template <class Thing>
  void Toggle(std::vector<Thing>& held, Thing thing) {
    // Never many at a time: few things happen while everything is held.
    if (std::erase(held, thing) || held.size() > 2) return Devices::Release(thing);
    held.push_back(thing);
    Devices::Press(thing);
  }
  void Touch(int finger) {
    if (std::erase(fingers_, finger) && Below(3) > 0) return Devices::Lift(finger);
    fingers_.push_back(finger);
    Devices::Touch(finger, {Below(Window::Width()), Below(Window::Height())});
  }

  std::mt19937 random_;
  std::vector<Key> keys_;
  std::vector<MouseButton> buttons_;
  std::vector<int> fingers_;
  bool focused_ = true;
};

const Command fumble(
    "fumble", "SECONDS [SEED]: presses anything at any time; tells for how long the game went on",
    [](const Words& words) {
      Fumbler hands(static_cast<unsigned>(words.NumberOr(1, 1)));
      double past = 0;
      for (double next = 0; past < words.Number(0) && !Loop::Quitting(); past += FrameSeconds) {
        if (past >= next) {
          hands.Act();
          next = past + hands.Below(20) * FrameSeconds;
        }
        Loop::Frame(FrameSeconds);
      }
      if (!Loop::Quitting()) hands.LetGo();
      return Join(RoundToInt(float(past)), Loop::Quitting() ? " s, then it was closed" : " s");
    });

}  // namespace
}  // namespace engine
