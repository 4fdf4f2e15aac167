#include "crafting/blueprints/natural_land.h"

#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_generator.h"

using Dunmarl::Engine, Dunmarl::Index;

std::uint16_t NaturalLand::At(Index place) {
  const Index chunk = Engine::PositionToChunkIndex(place.ToVector3());
  auto& cells = chunks_[chunk];
  if (!cells) {
    cells = std::make_unique<Dunmarl::ChunkCells>(chunk, Engine::ChunkSideLength);
    if (Engine::TerrainGenerator) Engine::TerrainGenerator->Generate(*cells, false);
  }
  const Index inside = place - cells->InWorld(0, 0, 0);
  return cells->GetVoxelSimple(inside.x, inside.y, inside.z);
}

bool NaturalLand::IsGround(Index place, std::uint16_t block) {
  const auto& ids = Engine::usefulIDs;
  const Dunmarl::Voxel& type = Engine::GetVoxelType(block);
  if (type.isItSomeKindOfGrass || block == ids.dirtBlockID || block == ids.stoneBlockID ||
      block == ids.beachBlockID || block == ids.snowBlockID || block == ids.iceBlockID)
    return true;
  auto* land = dynamic_cast<Dunmarl::CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  if (!land || At(place) != block) return false;
  return block == ids.roadBlockID || block == ids.roadLineBlockID ||
         place.y < land->GroundAt(Engine::WorldSeed(), place.x, place.z).surface;
}
