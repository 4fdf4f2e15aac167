#pragma once

#include <deque>

#include "minigames/bar_fight.h"

/// Simulates a person who plays a BarFight. He holds the button while the bar is below the mark,
/// but sees both with a delay.
struct SimulatedPlayer {
  float reaction = 0.3f;  // seconds

  bool Wins(const BarFight& fight, int framesASecond) const {
    return SecondsToWin(fight, framesASecond) > 0;
  }
  /// Returns the duration of a won fight, or 0 if it is lost or takes too long.
  float SecondsToWin(BarFight fight, int framesASecond) const {
    constexpr int Timeout = 300;  // seconds
    std::deque<bool> delayed;     // for each recent frame: whether the bar was below the mark
    int frame = 0;
    for (; frame < Timeout * framesASecond && !fight.IsOver(); ++frame) {
      delayed.push_back(fight.Bar() < fight.Mark());
      const bool reacts = float(delayed.size()) > reaction * framesASecond;
      fight.Pass(1.0f / framesASecond, reacts && delayed.front());
      if (reacts) delayed.pop_front();
    }
    return fight.Won() ? float(frame) / float(framesASecond) : 0;
  }
};
