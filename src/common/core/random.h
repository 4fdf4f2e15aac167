// Randomness that repeats itself, and random picks from the game's one generator.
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

/// Draws the same numbers from the same seed, on every machine: for all that a world must find
/// again, such as its streets. A Mersenne Twister.
class DeterministicRNG {
 public:
  explicit DeterministicRNG(std::int32_t seed) : generator_(static_cast<std::uint32_t>(seed)) {}
  /// Takes its seed from the game's generator, so it differs from run to run.
  DeterministicRNG() : DeterministicRNG(engine::Random::Range(0, INT32_MAX)) {}

  std::uint32_t NextUInt32() { return static_cast<std::uint32_t>(generator_()); }
  /// 0..1; 1 itself comes up very rarely.
  float NextFloat() { return static_cast<float>(NextUInt32()) * 0x1p-32f; }
  /// From `lowerBound` towards `upperBound`, which comes up as rarely: clamp it where it would be
  /// an index too many.
  std::int32_t Next(std::int32_t lowerBound, std::int32_t upperBound);

 private:
  std::mt19937 generator_;
};

namespace Misc {
/// One of a sequence; the default value, and a warning, if there is none.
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
/// The list may grow and shrink meanwhile, but never be empty when asked.
namespace Enumerators {
/// One after the other, again and again.
template <class T>
auto Loop(const std::vector<T>& list) {
  return [&list, index = std::size_t(0), begun = false]() mutable -> const T& {
    index = begun ? (index + 1) % list.size() : 0;
    begun = true;
    return list[index];
  };
}

/// Random ones, but never the same place twice in a row, and not the first place at first.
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

/// Two bounds, given in either order, to draw from.
struct MinMax {
  float min = 0, max = 1;
  DESCRIBE(MinMax, void, min, max)

  void Init() {
    if (max < min) std::swap(min, max);
  }
  /// Both ends included.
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
