// The terrain generator with woods, meadows, cliffs, and valleys for the streets.
#pragma once

#include "voxel/terrain/building_terrain_generator.h"
#include "voxel/terrain/growth.h"

namespace Dunmarl {

/// The generator of new worlds. Everything that grows depends only on the seed and the position, so
/// trees and houses continue across chunk borders, whichever chunk is generated first.
///
/// `terrainHeightRamp` shapes the hills as in the base class. Trees come from `plants`.
class CountrysideGenerator : public BuildingTerrainGenerator {
 public:
  /// The amplitudes of the terrain's hills (about 60 cells wide) and bumps (about 20 cells wide),
  /// on the height noise's scale of 0..79.
  float hilliness = 16, bumps = 4;
  std::vector<Growth> plants;
  /// The fraction of possible tree positions that have a tree, in a meadow and in a wood.
  float treesInMeadows = 0.03f, treesInWoods = 0.5f;
  /// The block ids of the rock layers that show at cliffs, each a few cells high. Empty means
  /// stone.
  std::vector<std::uint16_t> strata;
  int steep = 3;        // a drop of this many cells to the next column shows rock
  int snowFrom = 60;    // snow begins at about this ground height
  float reeds = 0.15f;  // the probability of reeds on a cell at the shore
  std::uint16_t reedsBlockID = 161;
  DESCRIBE(CountrysideGenerator, BuildingTerrainGenerator, hilliness, bumps, plants, treesInMeadows,
           treesInWoods, strata, steep, snowFrom, reeds, reedsBlockID)

  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
  Ground GroundAt(int seed, int x, int z) override;
  bool IsGround(int seed, Index cell, std::uint16_t block) override;
  bool IsHorizontalStreetChunk(int seed, const ChunkCells& chunk) const override;
  bool IsVerticalStreetChunk(int seed, const ChunkCells& chunk) const override;

 protected:
  int SurfaceAt(int seed, int x, int z) override;
  int NaturalHeight(float x, float z, float& hills) const override;
  int CityLevel(int seed, Index center) const override;

 private:
  /// Cached data that all chunks of one vertical column share.
  struct Plot {
    int seed = 0;
    Index chunk{0, 1, 0};  // the chunk column that this plot caches; y is 1 while unused, then 0
    struct Column {
      std::int16_t surface, lowest;  // the ground's height, and that of its lowest neighbour
      bool isWild;
    };
    std::vector<Column> columns;
    std::vector<Plant> plants;
    int highest = 0;  // roughly the highest y of any ground, water or plant in this chunk column
  };
  const Plot& PlotAt(int seed, Index chunk);
  void Survey(Plot& plot);
  void Plants(Plot& plot);
  const Growth* KindFor(int seed, int x, int z, int height, std::uint32_t hash) const;
  /// Returns 1 beside a street, falling to 0 at the edge of its valley. `coordinate` is the x or z
  /// of a cell; only streets at right angles to that axis count.
  float StreetNearness(int seed, int coordinate) const;
  bool IsMainStreet(Index chunk, bool alongX) const;
  void FillColumn(ChunkCells& chunk, int x, int z, const Plot::Column& column,
                  std::uint32_t hash) const;
  void Decorate(ChunkCells& chunk, int x, int y, int z, std::uint32_t hash) const;

  std::vector<Plot> plots_;
};

}  // namespace Dunmarl
