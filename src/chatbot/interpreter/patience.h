#pragma once

#include <chrono>

namespace Verbolt {

/// How long one request may take, with all that its answer asks on the way: rules may lead to each
/// other in circles. Real time counts, also where the game's clocks are stepped.
class Patience {
 public:
  explicit Patience(int milliseconds)
      : end_(Clock::now() + std::chrono::milliseconds(milliseconds)) {}

  /// Stays over once it is.
  bool IsOver() {
    constexpr int StepsUnasked = 64;
    if (!isOver_ && steps_++ % StepsUnasked == 0) isOver_ = Clock::now() > end_;
    return isOver_;
  }
  void End() { isOver_ = true; }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point end_;
  unsigned steps_ = 0;
  bool isOver_ = false;
};

}  // namespace Verbolt
