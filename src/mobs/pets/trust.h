#pragma once

#include <algorithm>

/// How much a creature trusts the player, in points from 0 to a maximum.
class Trust {
 public:
  explicit Trust(float maximum = 1) : maximum_(maximum) {}

  float value() const { return value_; }
  bool IsFull() const { return value_ >= maximum_; }
  /// True below 15% of the maximum, where the player is warned that a pet will go wild.
  bool IsLow() const { return value_ < 0.15f * maximum_; }

  void Set(float value) { value_ = std::clamp(value, 0.0f, maximum_); }
  /// Adds points, keeping the trust between 0 and the maximum. Negative points lower it.
  void Add(float points) { Set(value_ + points); }
  /// Lowers the trust by a share of the maximum; 1 takes all of it.
  void RunDown(float share) { Add(-share * maximum_); }

 private:
  float maximum_, value_ = 0;
};
