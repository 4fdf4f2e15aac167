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
  DESCRIBE(BuildingTerrainGenerator, CommonTerrainGenerator)

  void GenerateVoxelData(int seed, ChunkCells& chunk) override;
  Ground GroundAt(int seed, int x, int z) override;

 private:
  /// The city that a chunk belongs to, or is near.
  struct Surroundings {
    const City* city = nullptr;
    Index center;  // the middle, in the world; y is the layer of chunks that it stands in
    bool isInside = false, isNear = false;
  };
  const Surroundings& Around(int seed, Index chunk);
  int GetCityCenterHeight(Index center);
  int NaturalHeight(float x, float z, float& hills);
  void SpawnCityChunks(ChunkCells& chunk, const Surroundings& place) const;

  // Of the chunk that was asked for last
  Surroundings around_;
  Index aroundWhat_;
  int noiseSeed_ = 0;
  std::unique_ptr<Common::Utils::SimplexNoise> noise_;
};

}  // namespace Dunmarl
