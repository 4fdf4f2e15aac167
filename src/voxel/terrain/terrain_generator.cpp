#include "voxel/terrain/terrain_generator.h"

#include <algorithm>

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(TerrainGenerator)

void TerrainGenerator::Generate(ChunkCells& chunk, bool testWorld) {
  int seed = Engine::WorldSeed();
  if (testWorld)
    GenerateTestWorldVoxelData(seed, chunk);
  else
    GenerateVoxelData(seed, chunk);
  chunk.Empty = std::ranges::all_of(chunk.VoxelData, [](auto id) { return id == 0; });
  chunk.VoxelsDone = true;
}

void TerrainGenerator::GenerateVoxelData(int, ChunkCells&) {}
void TerrainGenerator::GenerateTestWorldVoxelData(int, ChunkCells&) {}

}  // namespace Dunmarl
