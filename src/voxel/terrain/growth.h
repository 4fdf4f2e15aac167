// Generated things that are larger than a cell: trees, bushes and rocks.
//
// A plant is a function from a cell to a block id. So each chunk can generate its own part of a
// plant, and the parts fit together.
#pragma once

#include <cstdint>

#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

enum class Shape {
  Round,     // a tree with a thick crown on a trunk
  Slim,      // a tree with a tall oval crown
  Cone,      // a cone-shaped fir tree
  Umbrella,  // a tree with a leaning trunk and flat crowns
  Palm,
  Cactus,
  Bush,
  Dead,  // a dead tree with bare branches
  Rock,  // a half-buried boulder, made of the block Growth::trunk
};
DESCRIBE_ENUM(Shape, Round, Slim, Cone, Umbrella, Palm, Cactus, Bush, Dead, Rock)

/// A kind of plant in a landscape's settings.
struct Growth {
  Shape shape = Shape::Round;
  std::uint16_t trunk = 0, leaves = 0;
  /// The id of a block that is scattered through a tree's crown, or lies on a fir's branches; 0 for
  /// none.
  std::uint16_t fruit = 0;
  int lowest = 5, highest = 8;  // the range of the plant's height, in cells
  float width = 2.5f;           // the average radius of the plant's crown, in cells
  float share = 1;              // this kind's relative chance when a plant is chosen at random
  int fromHeight = 0, toHeight = 99;  // the range of ground heights where this plant grows
  DESCRIBE(Growth, void, shape, trunk, leaves, fruit, lowest, highest, width, share, fromHeight,
           toHeight)

  static constexpr int Reach = 7;  // no plant reaches further from its trunk, in cells
};

/// One plant in the world. `base` is its lowest cell above the ground.
struct Plant {
  const Growth* kind;
  Index base;
  std::uint32_t hash;  // the random seed of the plant's height and shape

  int Height() const;
  /// Returns the block id at an offset from `base`; 0 where the plant has none.
  std::uint16_t At(int x, int y, int z) const;
  /// Writes the part of the plant that lies in the chunk. The trunk overwrites other blocks; leaves
  /// and fruit fill only empty cells.
  void Draw(ChunkCells& chunk) const;
};

/// Hashes a seed and a position into a random number that is the same at every call.
inline std::uint32_t PositionHash(std::uint32_t seed, int x, int y, int z) {
  std::uint32_t mix = seed ^ std::uint32_t(x) * 0x9E3779B1u ^ std::uint32_t(y) * 0x85EBCA77u ^
                      std::uint32_t(z) * 0xC2B2AE3Du;
  mix = (mix ^ mix >> 15) * 0x2C1B3C6Du;
  mix = (mix ^ mix >> 12) * 0x297A2D39u;
  return mix ^ mix >> 15;
}
/// Turns a hash from PositionHash into a random number in 0..1. Each value of `which` gives an
/// independent number.
inline float RandomFraction(std::uint32_t hash, int which = 0) {
  return float(PositionHash(hash, which, 0, 0) >> 8) / float(1 << 24);
}

}  // namespace Dunmarl
