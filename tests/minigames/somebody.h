#pragma once

#include <deque>

#include "minigames/bar_fight.h"

/// Plays as people do: holds the button while the bar is below the mark, as he saw it a while ago.
struct Somebody {
  float reaction = 0.3f;  // seconds

  bool Wins(const BarFight& fight, int framesASecond) const {
    return SecondsToWin(fight, framesASecond) > 0;
  }
  /// 0 if he loses, or gives up.
  float SecondsToWin(BarFight fight, int framesASecond) const {
    constexpr int Patience = 300;
    std::deque<bool> seen;  // that the bar is below
    int frame = 0;
    for (; frame < Patience * framesASecond && !fight.IsOver(); ++frame) {
      seen.push_back(fight.Bar() < fight.Mark());
      const bool reacts = float(seen.size()) > reaction * framesASecond;
      fight.Pass(1.0f / framesASecond, reacts && seen.front());
      if (reacts) seen.pop_front();
    }
    return fight.Won() ? float(frame) / float(framesASecond) : 0;
  }
};
