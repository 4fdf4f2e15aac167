/*
 * Finds out what the terrain generator puts in a cell by generating its whole chunk again at the
 * first question and keeping the result. IsGround compares that with the block that is there now.
 */
#include "crafting/blueprints/natural_land.h"

#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"

using Dunmarl::Engine, Dunmarl::Index;

std::uint16_t NaturalLand::At(Index position) {
  const Index chunk = Engine::PositionToChunkIndex(position.ToVector3());
  auto& cells = chunks_[chunk];
  if (!cells) {
    cells = std::make_unique<Dunmarl::ChunkCells>(chunk, Engine::ChunkSideLength);
    if (Engine::TerrainGenerator) Engine::TerrainGenerator->Generate(*cells, false);
  }
  const Index local = position - cells->InWorld(0, 0, 0);
  return cells->GetVoxelSimple(local.x, local.y, local.z);
}

bool NaturalLand::IsGround(Index position, std::uint16_t block) {
  const auto& ids = Engine::usefulIDs;
  const Dunmarl::Voxel& type = Engine::GetVoxelType(block);
  // These blocks count as ground wherever they are, even if somebody placed them, so no chunk is
  // generated for them.
  if (type.isItSomeKindOfGrass || block == ids.dirtBlockID || block == ids.stoneBlockID ||
      block == ids.beachBlockID || block == ids.snowBlockID || block == ids.iceBlockID)
    return true;
  auto* land = dynamic_cast<Dunmarl::CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  if (!land || At(position) != block) return false;
  // Other generated blocks must lie below the surface height; roads are exempt.
  return block == ids.roadBlockID || block == ids.roadLineBlockID ||
         position.y < land->GroundAt(Engine::WorldSeed(), position.x, position.z).surface;
}
