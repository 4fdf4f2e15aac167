// Values that are interpolated from key to key.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/values.h"

namespace engine {

/// A line through keys, asked at any value: over seconds, speeds, heights. The same keys give the
/// same floats on every machine.
///
/// A field is written as "0 0, 0.5 1, 1 0": each key's time and value, smooth in between. A key
/// that also names its slopes, coming in and going out, is "0.5 1 -2 2"; the slope inf holds a
/// value until the next key. The word loop at the end makes it repeat.
struct Curve {
  struct Key {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;  // slopes: change of value in one unit of time
    DESCRIBE(Key, void, time, value, inTangent, outTangent)
    bool operator==(const Key&) const = default;
  };

  std::vector<Key> keys;  // in the order of their times
  bool loop = false;      // repeats outside its keys; otherwise the first and last value hold there
  DESCRIBE(Curve, void, keys, loop)
  bool operator==(const Curve&) const = default;

  /// 0 if there are no keys.
  float At(float time) const;
  /// Gives every key the slopes of a soft line that never swings beyond the keys' own values.
  void Smooth();

  static Curve Line(float fromTime, float fromValue, float toTime, float toValue);
  /// Starts and ends softly.
  static Curve Ease(float fromTime, float fromValue, float toTime, float toValue);
};

template <>
struct Value<Curve> {
  static bool Read(std::string_view text, Curve& out, ReadContext&);
  static std::string Print(const Curve& curve);
  static bool Empty(const Curve& curve) { return curve.keys.empty(); }
};

}  // namespace engine
