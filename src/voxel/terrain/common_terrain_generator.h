// The landscape of open worlds: hills, sea, beaches, woods and streets.
#pragma once

#include "engine/animation/curve.h"
#include "voxel/terrain/terrain_generator.h"
#include "voxel/terrain/terrain_settings.h"

namespace Dunmarl {

class BlueprintData;

/// Ground, sea and streets come from the seed alone. What grows on them is drawn anew each time a
/// chunk is made; stored chunks keep theirs.
///
/// The landscapes of the game are templates in content/terrain/. A scene's engine begins as one of
/// them, and a world can bring its own as a CommonTerrainData.
class CommonTerrainGenerator : public TerrainGenerator {
 public:
  static constexpr int MOUNTAIN_DISTORTION_HEIGHT = 30;  // the ground is rough above
  static constexpr int MAX_TERRAIN_HEIGHT = 70;
  static constexpr float SNOW_HEIGHT = 13;  // below the highest ground

  /// Noise is asked on every so many columns only: steps in place of slopes.
  int perlTerrainInterval = 1;
  /// The ground's height for each value of the noise, 0..79. Values around 40 are common, those at
  /// the ends very rare.
  engine::Curve terrainHeightRamp =
      engine::Curve::Ease(0, 0, MAX_TERRAIN_HEIGHT, MAX_TERRAIN_HEIGHT);
  bool generateStreets = false;
  float scaleWorldInX = 1, scaleWorldInZ = 1;  // a higher one makes hills narrower
  FlowersConfig flowers;
  AlgaeConfig algae;
  SpecialFlowersConfig specialFlowers;
  TreesConfig trees;
  AnimalsSpawnerConfig animals;
  ChestSpawnConfig chests;
  OtherIDsConfig otherIDs;
  StreetsConfig streets;
  IceConfig ice;
  float perlinTerrainScaleX = 0.01f, perlinTerrainScaleZ = 0.01f;  // of the widest hills
  /// Fills everything below the water's height. Otherwise only hollows of some size are lakes.
  bool fastWater = true;
  DESCRIBE(CommonTerrainGenerator, TerrainGenerator, perlTerrainInterval, terrainHeightRamp,
           generateStreets, scaleWorldInX, scaleWorldInZ, flowers, algae, specialFlowers, trees,
           animals, chests, otherIDs, streets, ice, perlinTerrainScaleX, perlinTerrainScaleZ,
           fastWater)

  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
  bool IsGround(int seed, Index place, std::uint16_t block) override;
  OtherIDsConfig OtherIDs() const override { return otherIDs; }

  struct Ground {
    int surface = 0;  // height of the first cell above
    bool snow = false;
    float lush = 0;      // tall grass grows above 5
    bool isWild = true;  // trees grow here
  };
  /// At a place of the world, counted in cells. Streets are not in it.
  virtual Ground GroundAt(int seed, int x, int z);

  /// A street runs along x through all chunks of one z, or along z through all of one x.
  virtual bool IsHorizontalStreetChunk(int seed, const ChunkCells& chunk) const;
  virtual bool IsVerticalStreetChunk(int seed, const ChunkCells& chunk) const;

  // Trees. The place is the first cell above the ground; a crown is `width` cells wide to each side
  // and begins at `start` cells of the height.
  int sumOfTreesProbabilityWeights() const;
  /// None if there are no kinds.
  const TreesConfig::Tree* PickTreeConfig() const;
  /// For the cell of the ground below the tree.
  static bool TreeCanFit(const ChunkCells& chunk, int x, int y, int z, int height, int width);
  static void AddTree(ChunkCells& chunk, Index place, const TreesConfig::Tree& tree, int height,
                      int width, int start);

 protected:
  /// The same height as in GroundAt, for whoever asks often.
  virtual int SurfaceAt(int seed, int x, int z) { return GroundAt(seed, x, z).surface; }
  static bool IsSnowy(int height) { return float(height) > MAX_TERRAIN_HEIGHT - SNOW_HEIGHT; }
  /// The height that the curve gives for a value of the noise.
  int RemapHeight(float noise) const;

  struct Street {
    bool alongX = false, alongZ = false;  // both at a crossing
    int low = 0, high = 0;                // first and last cell across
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

  struct StreetLuck {
    int of = 0;
    float part = -1;
  };
  mutable std::array<StreetLuck, 64> streetLuck_;
  mutable engine::Curve sampledRamp_;  // that `heights_` was made from
  mutable std::array<int, 80> heights_{};
};

/// A plain of dirt, up to a height of 7.
class FlatTerrainGenerator : public CommonTerrainGenerator {
 public:
  DESCRIBE(FlatTerrainGenerator, CommonTerrainGenerator)
  Ground GroundAt(int, int, int) override { return {.surface = 8, .isWild = false}; }
  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
};

}  // namespace Dunmarl
