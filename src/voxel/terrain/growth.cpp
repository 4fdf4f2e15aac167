/*
 * Works out the shapes of trees, bushes and rocks cell by cell. Plant::At derives a block id from
 * the offset to the plant's base and from its hash alone, without stored state, so chunks that
 * draw parts of one plant get parts that match. Plant::Draw clips the plant's box to a chunk and
 * asks At about each cell in it.
 */
#include "voxel/terrain/growth.h"

#include <algorithm>
#include <cmath>

namespace Dunmarl {

namespace {
float Square(float value) { return value * value; }
/// Returns how far a point is from the centre of an ellipsoid: below 1 inside, and 1 on its
/// surface.
float EllipsoidDistance(float x, float y, float z, float radius, float high) {
  // The result grows with the square of the distance: halfway from the centre to the surface it is
  // 0.25.
  return (x * x + z * z) / (radius * radius) + y * y / (high * high);
}
constexpr int Directions[4][2] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
}  // namespace

int Plant::Height() const {
  // Both ends of the range can occur, since the fraction stays below 1. With 5..8, a fraction of
  // 0.5 gives 5 + int(2.0) = 7, and 0.99 gives 8.
  return kind->lowest + int(RandomFraction(hash, 1) * float(kind->highest - kind->lowest + 1));
}

std::uint16_t Plant::At(int x, int y, int z) const {
  const int height = Height(), top = height - 1;
  // The radius varies from 0.85 to 1.15 times the width; Draw relies on this upper limit for its
  // box.
  const float radius = kind->width * (0.85f + 0.3f * RandomFraction(hash, 2));
  const auto [leanX, leanZ] = Directions[hash & 3];
  const bool isStem = x == 0 && z == 0 && y >= 0;
  // A random number for each cell, 0..max, which makes surfaces rough.
  auto rough = [&](float max) { return max * RandomFraction(PositionHash(hash, x, y, z)); };
  auto leaves = [&](bool hasLeaves) -> std::uint16_t { return hasLeaves ? kind->leaves : 0; };
  switch (kind->shape) {
    case Shape::Round: {
      if (isStem && y < top) return kind->trunk;
      const float high = radius * 0.8f, middle = float(top) - high * 0.55f;
      const float distance =
          EllipsoidDistance(float(x), float(y) - middle, float(z), radius + 0.3f, high + 0.4f);
      if (kind->fruit && distance < 1 && float(y) < middle && rough(1) < 0.05f) return kind->fruit;
      // The roughness frays the edge: a cell below 0.7 is a leaf at any random number, and one
      // from 1.05 outwards never is.
      return leaves(distance + rough(0.35f) < 1.05f);
    }
    case Shape::Slim: {
      if (isStem && y < top) return kind->trunk;
      const float high = float(height) * 0.38f, middle = float(height) * 0.68f;
      return leaves(EllipsoidDistance(float(x), float(y) - middle, float(z), radius + 0.3f, high) +
                        rough(0.25f) <
                    1.05f);
    }
    case Shape::Cone: {
      if (isStem && y < top) return kind->trunk;
      const int bare = 1 + height / 6;
      if (y < bare || y > height) return 0;
      auto isLeaf = [&](int layer) {
        const float taper = float(height + 1 - layer) / float(height + 1 - bare);
        // Layers are narrower and wider by turns, which gives the fir its tiers. Parity is counted
        // from the height, so the tip is a narrow layer.
        const float edge = radius * taper + (layer % 2 == height % 2 ? -0.35f : 0.55f);
        const float minRadius = layer < height - 1 ? 1 : 0;
        return Square(float(x)) + Square(float(z)) <= Square(std::max(edge, minRadius)) + 0.1f;
      };
      if (!isLeaf(y)) return 0;
      // Fruit lies only where no leaf of this tree is directly above, on about 70% of such cells.
      const bool hasFruit = kind->fruit && (y == height || !isLeaf(y + 1)) && rough(1) < 0.7f;
      return hasFruit ? kind->fruit : kind->leaves;
    }
    case Shape::Umbrella: {
      const int fork = height / 2;
      auto lean = [&](int at) { return at <= 1 ? 0 : (at - 1) * 3 / height; };
      if (y >= 0 && y < top && x == leanX * lean(y) && z == leanZ * lean(y)) return kind->trunk;
      // The trunk forks at the height `fork`: a short second limb leans the other way. `back` is
      // the cell's height on this limb.
      const int back = y - fork;
      if (back >= 0 && back < 2 && x == leanX * (lean(fork) - 1 - back) &&
          z == leanZ * (lean(fork) - 1 - back))
        return kind->trunk;
      auto crown = [&](int middle, int level, float size) {
        const float edge = y == level ? size : y == level + 1 ? size - 1.4f : 0;
        return edge > 0 &&
               Square(float(x - leanX * middle)) + Square(float(z - leanZ * middle)) + rough(2) <
                   Square(edge) + 0.6f;
      };
      // The second crown's centre is one step beyond the end of the short limb, whose two cells
      // lean by lean(fork) - 1 and lean(fork) - 2.
      return leaves(crown(lean(top), top, radius) ||
                    crown(lean(fork) - 3, fork + 2, radius * 0.6f));
    }
    case Shape::Palm: {
      auto bend = [&](int at) { return int(2.6f * Square(float(at) / float(height))); };
      if (y >= 0 && y <= top && x == leanX * bend(y) && z == leanZ * bend(y)) return kind->trunk;
      // From here on, x and z count from the top of the bent trunk, where the fronds start.
      x -= leanX * bend(top);
      z -= leanZ * bend(top);
      const int far = std::max(std::abs(x), std::abs(z));
      if (far == 0) return leaves(y == height);
      if (x != 0 && z != 0 && std::abs(x) != std::abs(z)) return 0;
      const bool slant = x != 0 && z != 0;
      if (kind->fruit && far == 1 && !slant && y == top - 1 && rough(1) < 0.5f) return kind->fruit;
      const int length = int(radius) - (slant ? 1 : 0);
      // Fronds droop towards their tips. With a length of 4, the cell at 1 hangs by 0, those at 2
      // and 3 by 1, and the tip by 2.
      const int hang = far <= 1 ? 0 : far <= length - 1 ? 1 : 2;
      return leaves(far <= length && (y == height - hang || (far == length && y == top - hang)));
    }
    case Shape::Cactus: {
      if (isStem && y < height) return kind->trunk;
      for (int arm : {0, 1}) {
        const int side = arm == 0 ? 1 : -1, from = height / 3 + arm * int(hash >> 3 & 1);
        const int far = side * (x * leanX + z * leanZ);
        // One of leanX and leanZ is 0, so this sum is the offset sideways from the arms' line. It
        // must be 0.
        const bool isArm =
            x * leanZ + z * leanX == 0 && height >= 4 && RandomFraction(hash, 3 + arm) < 0.7f;
        if (isArm && ((far == 1 && y == from) || (far == 2 && y >= from && y <= from + 2)))
          return kind->leaves;
      }
      return 0;
    }
    case Shape::Bush:
      if (EllipsoidDistance(float(x), float(y), float(z), radius + 0.2f, float(height)) +
                  rough(0.4f) >=
              1 ||
          y < 0)
        return 0;
      return kind->fruit && rough(1) < 0.2f ? kind->fruit : kind->leaves;
    case Shape::Dead: {
      if (isStem && y < height) return kind->trunk;
      const int far = x * leanX + z * leanZ;
      if (x * leanZ + z * leanX != 0) return 0;
      const bool branch = (far == 1 && y == height - 2) || (far == 2 && y == height - 1) ||
                          (far == -1 && y == height - 3);
      return branch ? kind->trunk : 0;
    }
    case Shape::Rock: {
      // The squeeze makes boulders longer or shorter along x. Their centre lies half a cell below
      // the base, so they also replace some ground.
      const float high = float(height), squeeze = 0.7f + 0.5f * RandomFraction(hash, 3);
      const float distance =
          EllipsoidDistance(float(x) * squeeze, float(y) + 0.5f, float(z), radius, high);
      return distance + rough(0.25f) < 1 ? kind->trunk : 0;
    }
  }
  return 0;
}

void Plant::Draw(ChunkCells& chunk) const {
  const int side = chunk.SideLength;
  const Index from = base - chunk.InWorld(0, 0, 0);
  // The 3 extra cells leave room for leaning trunks: a width of 2.5 gives 2 + 3 = 5. The cap must
  // stay at Reach, because the generator looks no further for plants that enter a chunk.
  const int reach = std::min(int(kind->width * 1.15f) + 3, Growth::Reach);
  const int low = std::max(from.y - 2, 0), high = std::min(from.y + Height() + 2, side);
  for (int z = std::max(from.z - reach, 0); z < std::min(from.z + reach + 1, side); ++z)
    for (int y = low; y < high; ++y)
      for (int x = std::max(from.x - reach, 0); x < std::min(from.x + reach + 1, side); ++x) {
        const std::uint16_t id = At(x - from.x, y - from.y, z - from.z);
        if (id && (id == kind->trunk || chunk.GetVoxelSimple(x, y, z) == 0))
          chunk.SetVoxelSimple(x, y, z, id);
      }
}

}  // namespace Dunmarl
