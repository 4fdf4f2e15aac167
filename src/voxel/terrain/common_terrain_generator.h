// The basic terrain generator: hills, sea, beaches, woods and streets.
#pragma once

#include "engine/animation/curve.h"
#include "voxel/terrain/terrain_generator.h"
#include "voxel/terrain/terrain_settings.h"

namespace Dunmarl {

class BlueprintData;

/// A generator of hills, sea, beaches, woods and streets. The ground, sea and streets are computed
/// from the seed. Trees, flowers and chests use the random generator, which Generate seeds for each
/// chunk.
///
/// The game's landscapes are templates in content/terrain/ that configure a generator. A world can
/// override the settings with a CommonTerrainData.
class CommonTerrainGenerator : public TerrainGenerator {
 public:
  /// Above this height the ground is rougher.
  static constexpr int MOUNTAIN_DISTORTION_HEIGHT = 30;
  static constexpr int MAX_TERRAIN_HEIGHT = 70;
  static constexpr float SNOW_HEIGHT = 13;  // snow begins this far below MAX_TERRAIN_HEIGHT

  /// The noise is sampled only every this many columns. Values above 1 give terraces instead of
  /// slopes.
  int perlTerrainInterval = 1;
  /// Maps a noise value, 0..79, to the ground's height. Values around 40 are common, and those at
  /// the ends very rare.
  engine::Curve terrainHeightRamp =
      engine::Curve::Ease(0, 0, MAX_TERRAIN_HEIGHT, MAX_TERRAIN_HEIGHT);
  bool generateStreets = false;
  float scaleWorldInX = 1, scaleWorldInZ = 1;  // higher values make hills narrower
  FlowersConfig flowers;
  AlgaeConfig algae;
  SpecialFlowersConfig specialFlowers;
  TreesConfig trees;
  AnimalsSpawnerConfig animals;
  ChestSpawnConfig chests;
  OtherIDsConfig otherIDs;
  StreetsConfig streets;
  IceConfig ice;
  /// The noise frequency of the widest hills.
  float perlinTerrainScaleX = 0.01f, perlinTerrainScaleZ = 0.01f;
  /// True: every empty cell below `waterHeight` is water. False: only hollows of some size become
  /// lakes.
  bool fastWater = true;
  DESCRIBE(CommonTerrainGenerator, TerrainGenerator, perlTerrainInterval, terrainHeightRamp,
           generateStreets, scaleWorldInX, scaleWorldInZ, flowers, algae, specialFlowers, trees,
           animals, chests, otherIDs, streets, ice, perlinTerrainScaleX, perlinTerrainScaleZ,
           fastWater)

  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
  bool IsGround(int seed, Index cell, std::uint16_t block) override;
  OtherIDsConfig OtherIDs() const override { return otherIDs; }

  struct Ground {
    int surface = 0;  // the y of the first cell above the ground
    bool snow = false;
    float lush = 0;      // the noise value of the hills; tall grass can grow where it is above 5
    bool isWild = true;  // true if the column is outside of cities, so trees may grow on it
  };
  /// Returns the ground of the column at a world position in cells, ignoring streets.
  virtual Ground GroundAt(int seed, int x, int z);

  /// Whether a street runs along x through the chunk. Such a street usually crosses all chunks with
  /// the same z.
  virtual bool IsHorizontalStreetChunk(int seed, const ChunkCells& chunk) const;
  virtual bool IsVerticalStreetChunk(int seed, const ChunkCells& chunk) const;

  // Trees. `base` is the first cell above the ground. A crown reaches `width` cells to each side,
  // and begins `start` cells up the trunk.
  int sumOfTreesProbabilityWeights() const;
  /// Picks a kind of tree at random, by weight. Returns null if none is configured.
  const TreesConfig::Tree* PickTreeConfig() const;
  /// Whether a tree on the ground cell at x, y, z would lie wholly inside the chunk. Other blocks
  /// aren't checked.
  static bool TreeCanFit(const ChunkCells& chunk, int x, int y, int z, int height, int width);
  static void AddTree(ChunkCells& chunk, Index base, const TreesConfig::Tree& tree, int height,
                      int width, int start);

 protected:
  /// Returns the y of the first cell above the ground, as GroundAt does. A derived class may have a
  /// faster way.
  virtual int SurfaceAt(int seed, int x, int z) { return GroundAt(seed, x, z).surface; }
  static bool IsSnowy(int height) { return float(height) > MAX_TERRAIN_HEIGHT - SNOW_HEIGHT; }
  /// Returns the ground's height for a noise value, from `terrainHeightRamp`.
  int RemapHeight(float noise) const;

  struct Street {
    bool alongX = false, alongZ = false;  // both are true at a crossing
    int low = 0, high = 0;  // the first and last cell across the street, in the chunk's coordinates
    bool Covers(int x, int z) const {
      return (alongZ && low <= x && x <= high) || (alongX && low <= z && z <= high);
    }
  };
  Street StreetIn(int seed, const ChunkCells& chunk) const;
  bool IsStreet(int seed, int row) const;
  void BuildStreet(ChunkCells& chunk, int x, int z, int surface, const Street& street) const;
  void AddChest(ChunkCells& chunk, int x, int y, int z) const;

 private:
  void FillColumn(ChunkCells& chunk, int x, int z, const Ground& ground, const Street& street);
  void Decorate(ChunkCells& chunk, int x, int y, int z, const Ground& ground) const;
  void FillLakes(ChunkCells& chunk) const;

  /// A cached random number, 0..1, which decides whether a row of chunks has a street.
  struct StreetRandom {
    int seed = 0;
    float value = -1;  // -1 if nothing is cached
  };
  mutable std::array<StreetRandom, 64> streetRandom_;
  mutable engine::Curve sampledRamp_;  // the height ramp that `heights_` was sampled from
  mutable std::array<int, 80> heights_{};
};

/// Generates a flat plain of dirt whose top layer is at y = 7.
class FlatTerrainGenerator : public CommonTerrainGenerator {
 public:
  DESCRIBE(FlatTerrainGenerator, CommonTerrainGenerator)
  Ground GroundAt(int, int, int) override { return {.surface = 8, .isWild = false}; }
  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
};

}  // namespace Dunmarl
