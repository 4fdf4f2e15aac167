// A seeded random generator, and random picks that use the game's global generator.
#pragma once

#include <cstdint>
#include <random>
#include <ranges>
#include <vector>

#include "common/core/collections.h"
#include "engine/core/describe.h"
#include "engine/core/log.h"
#include "engine/core/math.h"

namespace Common::Utils {

/// A Mersenne Twister that draws the same numbers from the same seed on every machine. World
/// generation uses it, for streets for example.
class DeterministicRNG {
 public:
  explicit DeterministicRNG(std::int32_t seed) : generator_(static_cast<std::uint32_t>(seed)) {}
  /// Takes its seed from the game's generator, so it differs from run to run.
  DeterministicRNG() : DeterministicRNG(engine::Random::Range(0, INT32_MAX)) {}

  std::uint32_t NextUInt32() { return static_cast<std::uint32_t>(generator_()); }
  /// Returns 0..1. The value 1 itself is possible, though very rare.
  float NextFloat() { return static_cast<float>(NextUInt32()) * 0x1p-32f; }
  /// Returns a number from `lowerBound` to `upperBound`. The upper bound itself is possible, though
  /// very rare, so clamp the result before you use it as an index.
  std::int32_t Next(std::int32_t lowerBound, std::int32_t upperBound);

 private:
  std::mt19937 generator_;
};

namespace Misc {
/// Picks an item at random. For an empty sequence it logs a warning and returns the default value.
template <std::ranges::random_access_range Sequence>
auto Random(const Sequence& sequence) {
  if (std::ranges::empty(sequence)) engine::Log::Warning("Array is null or empty");
  return GetRandomItem(sequence);
}
}  // namespace Misc

/// Endless sequences over a list that must outlive them:
///
///   auto next = Enumerators::Loop(songs);
///   Play(next());
///
/// The list may grow and shrink between calls, but must not be empty during one.
namespace Enumerators {
/// Yields the items in order, and starts over after the last.
template <class T>
auto Loop(const std::vector<T>& list) {
  return [&list, index = std::size_t(0), begun = false]() mutable -> const T& {
    index = begun ? (index + 1) % list.size() : 0;
    begun = true;
    return list[index];
  };
}

/// Yields random items, but never the same index twice in a row, and never index 0 first.
template <class T>
auto RandomButNotPrevious(const std::vector<T>& list) {
  return [&list, last = 0]() mutable -> const T& {
    int count = static_cast<int>(list.size()), next = count > 1 ? last : 0;
    while (count > 1 && next == last) next = engine::Random::Range(0, count);
    return list[last = next];
  };
}

template <class T>
void Loop(const std::vector<T>&&) = delete;
template <class T>
void RandomButNotPrevious(const std::vector<T>&&) = delete;
}  // namespace Enumerators

/// A range to draw random numbers from. Its bounds may be given in either order.
struct MinMax {
  float min = 0, max = 1;
  DESCRIBE(MinMax, void, min, max)

  void Init() {
    if (max < min) std::swap(min, max);
  }
  /// Draws a number from the range, both bounds included.
  float GetRandom() {
    Init();
    return engine::Random::Range(min, max);
  }
};
struct IMinMax {
  int min = 0, max = 1;
  DESCRIBE(IMinMax, void, min, max)
};

}  // namespace Common::Utils
