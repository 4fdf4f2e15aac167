// The height of the solid ground around the player, and what it hides.
#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <vector>

#include "engine/core/math.h"
#include "voxel/core/chunk_cells.h"

namespace Dunmarl {

/// Knows for each column of cells where it is filled with opaque cubes. Hills and trees hide most
/// of the land behind them, and what is hidden needn't be drawn.
class SolidGround {
 public:
  /// Reads a chunk's cells. The chunks of a column must be read from y = 0 up; later, a changed one
  /// can be read by itself. Returns whether the ground got lower somewhere.
  bool Read(const ChunkCells& chunk);
  /// The number of opaque cubes from y = 0 up without a gap; 0 where no chunk has been read.
  int Height(int x, int z) const { return columns_[Slot(x, z)].ground; }
  /// Forgets the chunks that are farther from `center` than this class has room for.
  void MoveTo(Index center);
  void Clear() { *this = {}; }
  /// Sets the distance from the centre up to which crowns are drawn cell by cell. Farther away,
  /// where they may look smaller, they count as hiding nothing.
  void SetCrownDistance(float distance);

  /// Whether all of the box is hidden behind the ground from an eye, in any direction that it
  /// looks. The eye must be near the centre that MoveTo got, because the columns repeat farther
  /// away.
  bool Hides(engine::vec3 eye, const engine::Bounds& box);

 private:
  struct Column {
    std::uint8_t ground = 0;  // see Height
    /// The cubes of a tree's crown, or of a cave's roof: from `low` up to below `high` all are
    /// opaque.
    std::uint8_t low = 0, high = 0;
    bool operator==(const Column&) const = default;
  };
  static void ReadCrown(const ChunkCells& chunk, int x, int z, Column& column);

  /// The columns are stored in a square of this many cells that repeats over the world.
  static constexpr int Side = 1024;
  static constexpr int Rays = 1024;  // the number of directions in which the horizon is searched
  static constexpr int Reach = 240, RingWidth = 16, Rings = Reach / RingWidth;
  /// The slope up to which the ground hides everything behind it in one direction, for each
  /// distance in steps of RingWidth.
  using Ray = std::array<float, Rings + 1>;

  static std::size_t Slot(int x, int z) {
    return std::size_t(z & (Side - 1)) * Side + std::size_t(x & (Side - 1));
  }
  const Ray& RayAt(int index);

  std::vector<Column> columns_ = std::vector<Column>(Side * Side);
  std::vector<Index> chunks_;  // the columns of chunks that have been read
  engine::vec2 center_{0};
  float crownDistance_ = 0;
  engine::vec3 eye_{0};
  std::vector<Ray> rays_ = std::vector<Ray>(Rays);
  std::bitset<Rays> known_;  // the rays that are up to date for `eye_`
};

}  // namespace Dunmarl
