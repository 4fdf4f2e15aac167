// Coherent noise: random, but smooth from place to place.
#pragma once

#include <array>
#include <cstdint>

#include "engine/core/math.h"

namespace Common::Utils {

/// Improved Perlin noise on a plane without end, about 0..1 and smooth everywhere: for landscapes.
float Perlin(float x, float y);

/// Improved Perlin noise in space, 0..1, and 0.5 where all coordinates are whole. Meant for
/// coordinates from 0 on; the two sides of 0 don't join.
class AltPerlin {
 public:
  /// Above 0, the noise repeats itself after so many units.
  explicit AltPerlin(int repeat = 0) : repeat_(repeat) {}

  float perlin(float x, float y, float z) const;
  /// Sums layers that get finer by half and weaker by `persistence`.
  float OctavePerlin(float x, float y, float z, int octaves, float persistence) const;

 private:
  int inc(int num) const;

  int repeat_;
};

/// OpenSimplex noise in two, three and four dimensions, about -1..1. The same seed gives the same
/// noise.
class SimplexNoise {
 public:
  explicit SimplexNoise(std::int64_t seed);
  /// Differs from run to run.
  SimplexNoise();

  float Evaluate(float x, float y) const;
  float Evaluate(float x, float y, float z) const;
  float Evaluate(float x, float y, float z, float w) const;

 private:
  template <int N>
  float Sum(const std::array<float, N>& place) const;

  std::array<std::uint8_t, 256> perm_;
};

}  // namespace Common::Utils
