// The landscape of open worlds, with cities.
#pragma once

#include <memory>

#include "common/core/noise.h"
#include "voxel/terrain/city_manager.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace Dunmarl {

/// Levels the ground for the cities of the CityManager on the same object, and puts their buildings
/// there. A building's lowest cells take the place of the ground's top ones, so that its floor and
/// the streets are at one height; where they are empty, the ground goes on.
class BuildingTerrainGenerator : public CommonTerrainGenerator {
 public:
  /// What the towns of this land are built of, in place of what the blueprints say.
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
    Index center;   // the middle; y is not used
    int level = 0;  // of its ground: the height of the first cell above
    bool isInside = false, isNear = false;
  };
  const Surroundings& Around(int seed, Index chunk);
  /// Puts what belongs into the chunk of the buildings around it. Comes before the ground.
  void AddBuildings(int seed, ChunkCells& chunk);

  /// The land without cities. Coordinates are shifted by the seed.
  virtual int NaturalHeight(float x, float z, float& hills) const;
  virtual int CityLevel(int seed, Index center) const;
  const Common::Utils::SimplexNoise& Noise() const { return *noise_; }

 private:
  // Of the chunk that was asked for last
  Surroundings around_;
  Index aroundWhat_;
  int noiseSeed_ = 0;
  std::unique_ptr<Common::Utils::SimplexNoise> noise_;
};

}  // namespace Dunmarl
