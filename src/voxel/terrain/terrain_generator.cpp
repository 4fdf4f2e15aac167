/*
 * Fills an empty chunk with either the terrain of a subclass or the test world, and then finishes
 * it, with all random choices tied to the world seed and the chunk's index.
 */
#include "voxel/terrain/terrain_generator.h"

#include "engine/core/random_sequence.h"
#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(TerrainGenerator)

void TerrainGenerator::Generate(ChunkCells& chunk, bool testWorld) {
  const int seed = Engine::WorldSeed();
  // Chunks are stored only once they are changed, so others must be generated the same way each
  // time.
  const Index index = chunk.ChunkIndex;
  // The arithmetic is unsigned, so negative indices and large products wrap instead of
  // overflowing. Chunk (0, 0, 0) gets the plain world seed.
  engine::Random::Sequence sameEachTime(std::uint32_t(seed) ^ std::uint32_t(index.x) * 73856093u ^
                                        std::uint32_t(index.y) * 19349663u ^
                                        std::uint32_t(index.z) * 83492791u);
  if (testWorld)
    GenerateTestWorldVoxelData(seed, chunk);
  else
    GenerateVoxelData(seed, chunk);
  chunk.Finish(Engine::usefulIDs.waterBlockID);
}

void TerrainGenerator::GenerateVoxelData(int, ChunkCells&) {}

// Only the block id counts here. The seed and the position are for overrides that need them.
bool TerrainGenerator::IsGround(int, Index, std::uint16_t block) {
  const OtherIDsConfig& known = Engine::usefulIDs;
  return Engine::GetVoxelType(block).isItSomeKindOfGrass || block == known.grassBlockID ||
         block == known.dirtBlockID || block == known.stoneBlockID || block == known.beachBlockID ||
         block == known.snowBlockID || block == known.iceBlockID || block == known.roadBlockID ||
         block == known.roadLineBlockID;
}

}  // namespace Dunmarl
