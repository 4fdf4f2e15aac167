#include "voxel/terrain/terrain_generator.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(TerrainGenerator)

void TerrainGenerator::Generate(ChunkCells& chunk, bool testWorld) {
  int seed = Engine::WorldSeed();
  if (testWorld)
    GenerateTestWorldVoxelData(seed, chunk);
  else
    GenerateVoxelData(seed, chunk);
  chunk.Finish(Engine::usefulIDs.waterBlockID);
}

void TerrainGenerator::GenerateVoxelData(int, ChunkCells&) {}

}  // namespace Dunmarl
