// Land to walk through: woods and meadows, brinks of rock, valleys for the streets.
#pragma once

#include "voxel/terrain/building_terrain_generator.h"
#include "voxel/terrain/growth.h"

namespace Dunmarl {

/// The landscape of new worlds. All that grows comes from the seed and the place alone, so trees
/// and houses go on in the next chunk, whichever of the two is made first.
///
/// `terrainHeightRamp` shapes the hills as for its base; of `trees`, `flowers` and the like, it
/// takes what is written here.
class CountrysideGenerator : public BuildingTerrainGenerator {
 public:
  float hilliness = 16, bumps = 4;  // of the noise's 0..79: hills some 60 cells wide, and 20
  std::vector<Growth> plants;
  /// How many of the places for trees are taken in a meadow, and in a wood.
  float treesInMeadows = 0.03f, treesInWoods = 0.5f;
  /// Layers that show at steep places, each some cells high; none: stone.
  std::vector<std::uint16_t> strata;
  int steep = 3;        // cells down to the next column: rock shows
  int snowFrom = 60;    // height of the ground
  float reeds = 0.15f;  // for each cell at the shore
  std::uint16_t reedsBlockID = 161;
  DESCRIBE(CountrysideGenerator, BuildingTerrainGenerator, hilliness, bumps, plants, treesInMeadows,
           treesInWoods, strata, steep, snowFrom, reeds, reedsBlockID)

  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
  Ground GroundAt(int seed, int x, int z) override;
  bool IsGround(int seed, Index place, std::uint16_t block) override;
  bool IsHorizontalStreetChunk(int seed, const ChunkCells& chunk) const override;
  bool IsVerticalStreetChunk(int seed, const ChunkCells& chunk) const override;

 protected:
  int SurfaceAt(int seed, int x, int z) override;
  int NaturalHeight(float x, float z, float& hills) const override;
  int CityLevel(int seed, Index center) const override;

 private:
  /// What all chunks above each other have in common.
  struct Plot {
    int seed = 0;
    Index chunk{0, 1, 0};  // y is 0 once it is made
    struct Column {
      std::int16_t surface, lowest;  // the lowest one beside it
      bool isWild;
    };
    std::vector<Column> columns;
    std::vector<Plant> plants;
    int highest = 0;  // of all that is there
  };
  const Plot& PlotAt(int seed, Index chunk);
  void Survey(Plot& plot);
  void Plants(Plot& plot);
  const Growth* KindFor(int seed, int x, int z, int height, std::uint32_t luck) const;
  float StreetIsNear(int seed, int place) const;
  bool IsMainStreet(Index chunk, bool alongX) const;
  void FillColumn(ChunkCells& chunk, int x, int z, const Plot::Column& column,
                  std::uint32_t luck) const;
  void Decorate(ChunkCells& chunk, int x, int y, int z, std::uint32_t luck) const;

  std::vector<Plot> plots_;
};

}  // namespace Dunmarl
