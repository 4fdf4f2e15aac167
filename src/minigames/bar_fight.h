#pragma once

#include <algorithm>
#include <cmath>

#include "engine/core/math.h"

/// The minigame behind fishing and curing. A bar rises while a button is held and sinks otherwise,
/// and the player must keep it over a wandering mark.
///
///   BarFight fight{{.bar = 0.3f, .markSpeed = 0.2f}};
///   fight.Pass(engine::Clock::UnscaledDelta(), button->pressed());    // each frame
///   if (fight.Won()) ...
///
/// It runs at a fixed timestep, so that it is equally hard at every frame rate.
class BarFight {
 public:
  static constexpr int StepsASecond = 60;

  struct Rules {
    /// The widths of the player's bar and of the mark that it must cover, as fractions of the
    /// track.
    float bar = 0.3f, mark = 0.08f;
    float markSpeed = 0.1f;  // the mark's speed, in track lengths a second
    float leap = 0.3f;       // the mark's longest single move, as a fraction of the track
    float lowest = 0;        // the mark's lowest position on the track, 0..1
    /// The progress (of 100) won in each fixed step with the bar on the mark, and lost in each step
    /// off the mark.
    float gain = 0.2f, loss = 0.3f;
    float start = 50;  // the progress at the start of the fight, 0..100
    bool canBeLost = true;
  };

  /// Starts a fight, with the bar on the mark in the middle of the track.
  explicit BarFight(const Rules& rules) : rules_(rules), progress_(rules.start) {}

  void Step(bool held) {
    constexpr float Rise = 0.08f, Sink = 0.05f, BarSpeed = 0.45f / StepsASecond;
    if (IsOver()) return;
    if (mark_ == markGoal_)
      markGoal_ =
          std::clamp(mark_ + engine::Random::Range(-rules_.leap, rules_.leap), rules_.lowest, 1.0f);
    mark_ = Towards(mark_, markGoal_, rules_.markSpeed / StepsASecond);
    barGoal_ = std::clamp(barGoal_ + (held ? Rise : 0) - Sink, 0.0f, 1.0f);
    bar_ = Towards(bar_, barGoal_, BarSpeed);
    progress_ = std::clamp(progress_ + (IsOnMark() ? rules_.gain : -rules_.loss), 0.0f, 100.0f);
  }

  /// Advances the fight by `seconds`, at most a quarter of a second per call, in fixed steps.
  /// `held` is true while the button is down; a press between two steps still counts.
  void Pass(float seconds, bool held) {
    constexpr float MaxStall = 0.25f;  // seconds; so that a long stall can't lose the fight
    pressed_ |= held;
    for (time_ += std::min(seconds, MaxStall) * StepsASecond; time_ >= 1; --time_) {
      Step(pressed_);
      pressed_ = held;
    }
  }

  bool Won() const { return progress_ >= 100; }
  bool Lost() const { return progress_ <= 0 && rules_.canBeLost; }
  bool IsOver() const { return Won() || Lost(); }

  /// Returns the progress from 0 to 100. The fight is won at 100, and lost at 0 if it can be lost.
  float Progress() const { return progress_; }
  const Rules& rules() const { return rules_; }
  // The centres of the bar and of the mark on the track, from 0 to 1.
  float Bar() const { return Middle(bar_, rules_.bar); }
  float Mark() const { return Middle(mark_, rules_.mark); }
  bool IsOnMark() const { return std::abs(Bar() - Mark()) < (rules_.bar + rules_.mark) / 2; }

 private:
  static float Towards(float from, float to, float step) {
    return from + std::clamp(to - from, -step, step);
  }
  static float Middle(float position, float width) { return width / 2 + position * (1 - width); }

  static constexpr float Begin = 0.5f;
  Rules rules_;
  // Positions and targets, from 0 to 1 of the range in which each can move.
  float mark_ = Begin, markGoal_ = Begin, bar_ = Begin, barGoal_ = Begin;
  float progress_;
  float time_ = 0;  // elapsed time that isn't simulated yet, in fixed steps
  bool pressed_ = false;
};
