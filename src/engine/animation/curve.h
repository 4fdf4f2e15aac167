// Values that are interpolated from key to key.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/values.h"

namespace engine {

/// A function defined by keyframes. Its input, called time here, can be anything: seconds, a speed,
/// a height. The same keys give the same floats on every machine.
///
/// In content files a curve is written as "0 0, 0.5 1, 1 0": the time and value of each key,
/// interpolated smoothly. A key with explicit incoming and outgoing tangents is "0.5 1 -2 2"; the
/// tangent inf holds the value until the next key. The word loop at the end makes the curve repeat.
struct Curve {
  struct Key {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;  // slopes: change of value in one unit of time
    DESCRIBE(Key, void, time, value, inTangent, outTangent)
    bool operator==(const Key&) const = default;
  };

  std::vector<Key> keys;  // sorted by time
  bool loop = false;      // if false, the curve is constant before the first and after the last key
  DESCRIBE(Curve, void, keys, loop)
  bool operator==(const Curve&) const = default;

  /// The curve's value at that time; 0 if there are no keys.
  float At(float time) const;
  /// Sets all tangents so that the curve is smooth and never overshoots the keys' values.
  void Smooth();

  static Curve Line(float fromTime, float fromValue, float toTime, float toValue);
  /// An ease-in, ease-out curve between two keys.
  static Curve Ease(float fromTime, float fromValue, float toTime, float toValue);
};

template <>
struct Value<Curve> {
  static bool Read(std::string_view text, Curve& out, ReadContext&);
  static std::string Print(const Curve& curve);
  static bool Empty(const Curve& curve) { return curve.keys.empty(); }
};

}  // namespace engine
