// The terrain generator with cities.
#pragma once

#include <memory>

#include "common/core/noise.h"
#include "voxel/terrain/city_manager.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

/// Flattens the ground for the cities of the CityManager on the same object, and places their
/// buildings. A building's lowest layer replaces the ground's top layer, so that its floor is level
/// with the streets. Empty cells of that layer keep the ground.
class BuildingTerrainGenerator : public CommonTerrainGenerator {
 public:
  /// Replaces the block `of` in the blueprints by `block`, so that each landscape has its own
  /// building materials.
  struct Instead {
    std::uint16_t of = 0, block = 0;
    DESCRIBE(Instead, void, of, block)
  };
  std::vector<Instead> townBlocks;
  DESCRIBE(BuildingTerrainGenerator, CommonTerrainGenerator, townBlocks)

  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
  Ground GroundAt(int seed, int x, int z) override;

 protected:
  /// The city that a chunk belongs to, or is near.
  struct Surroundings {
    const City* city = nullptr;
    Index center;   // the city's centre chunk; y is not used
    int level = 0;  // the y of the first cell above the city's ground
    bool isInside = false, isNear = false;
  };
  const Surroundings& Around(int seed, Index chunk);
  /// Writes the parts of buildings that lie in this chunk. Call it before generating the ground.
  void AddBuildings(int seed, ChunkCells& chunk);

  /// Returns the ground's height as it would be without cities, and writes the hill noise at that
  /// place into `hills`. `x` and `z` are already offset by the seed.
  virtual int NaturalHeight(float x, float z, float& hills) const;
  virtual int CityLevel(int seed, Index center) const;
  const Common::Utils::SimplexNoise& Noise() const { return *noise_; }

 private:
  // A cache of the last result of Around
  Surroundings around_;
  Index aroundWhat_;
  int noiseSeed_ = 0;
  std::unique_ptr<Common::Utils::SimplexNoise> noise_;
};

}  // namespace Dunmarl
