// Repeatable random numbers, such as those of a world that is generated from its seed.
#pragma once

#include <cstdint>
#include <random>

namespace engine::Random {

/// Seeds the global random generator while this object lives, and then restores its former state.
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
