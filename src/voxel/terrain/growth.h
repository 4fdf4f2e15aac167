// What grows on the land, and is larger than a cell: trees, bushes and rocks.
//
// A plant is a shape that says for every cell what is in it. So each chunk can draw its own part of
// one, and the parts fit together.
#pragma once

#include <cstdint>

#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

enum class Shape {
  Round,     // a thick crown on a trunk
  Slim,      // a high oval
  Cone,      // a fir
  Umbrella,  // a leaning trunk with flat crowns
  Palm,
  Cactus,
  Bush,
  Dead,  // bare branches
  Rock,  // of `trunk`, half in the ground
};
DESCRIBE_ENUM(Shape, Round, Slim, Cone, Umbrella, Palm, Cactus, Bush, Dead, Rock)

/// A kind of plant, as a landscape has it.
struct Growth {
  Shape shape = Shape::Round;
  std::uint16_t trunk = 0, leaves = 0;
  /// Grows here and there in the crown, or lies on the branches of firs; none if 0.
  std::uint16_t fruit = 0;
  int lowest = 5, highest = 8;        // height in cells
  float width = 2.5f;                 // of the crown, to each side
  float share = 1;                    // how common it is among the others
  int fromHeight = 0, toHeight = 99;  // of the ground that it grows on
  DESCRIBE(Growth, void, shape, trunk, leaves, fruit, lowest, highest, width, share, fromHeight,
           toHeight)

  static constexpr int Reach = 7;  // cells to each side; nothing is wider
};

/// One of them at its place in the world: the lowest cell above the ground.
struct Plant {
  const Growth* kind;
  Index place;
  std::uint32_t luck;  // makes it unlike the others

  int Height() const;
  /// The block at a cell, counted from the plant's place; 0 for none.
  std::uint16_t At(int x, int y, int z) const;
  /// Draws the part that is in the chunk. Leaves only fill what is empty.
  void Draw(ChunkCells& chunk) const;
};

/// A random number that belongs to a place: the same one whenever it is asked for.
inline std::uint32_t LuckOf(std::uint32_t seed, int x, int y, int z) {
  std::uint32_t mix = seed ^ std::uint32_t(x) * 0x9E3779B1u ^ std::uint32_t(y) * 0x85EBCA77u ^
                      std::uint32_t(z) * 0xC2B2AE3Du;
  mix = (mix ^ mix >> 15) * 0x2C1B3C6Du;
  mix = (mix ^ mix >> 12) * 0x297A2D39u;
  return mix ^ mix >> 15;
}
/// The same as a part, 0..1. Different `which` give different ones.
inline float PartOf(std::uint32_t luck, int which = 0) {
  return float(LuckOf(luck, which, 0, 0) >> 8) / float(1 << 24);
}

}  // namespace Dunmarl
