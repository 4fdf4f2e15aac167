// Coherent noise: random values that change smoothly with the position.
#pragma once

#include <array>
#include <cstdint>

#include "engine/core/math.h"

namespace Common::Utils {

/// Improved Perlin noise in two dimensions, about 0..1. It is smooth for negative coordinates, too.
float Perlin(float x, float y);

/// Improved Perlin noise in three dimensions, 0..1, and 0.5 where all coordinates are whole. It has
/// a seam at 0, so use positive coordinates.
class AltPerlin {
 public:
  /// If `repeat` is above 0, the noise tiles with that period.
  explicit AltPerlin(int repeat = 0) : repeat_(repeat) {}

  float perlin(float x, float y, float z) const;
  /// Returns fractal noise, 0..1: the weighted average of `octaves` layers, each with twice the
  /// frequency and `persistence` times the amplitude of the one before.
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
  /// Creates noise with a randomly chosen seed.
  SimplexNoise();

  float Evaluate(float x, float y) const;
  float Evaluate(float x, float y, float z) const;
  float Evaluate(float x, float y, float z, float w) const;

 private:
  template <int N>
  float Sum(const std::array<float, N>& position) const;

  std::array<std::uint8_t, 256> perm_;
};

}  // namespace Common::Utils
