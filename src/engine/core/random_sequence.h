#pragma once

#include <cstdint>
#include <random>

namespace engine::Random {

/// While it lives, all random numbers follow from its seed; then they go on as if it had never
/// been.
///
///   Random::Sequence always(worldSeed);
///   PlantTrees();                        // the same ones every time
class Sequence {
 public:
  explicit Sequence(std::uint32_t seed);
  Sequence(const Sequence&) = delete;
  ~Sequence();

 private:
  std::mt19937 interrupted_;
};

}  // namespace engine::Random
