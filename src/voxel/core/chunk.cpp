#include "voxel/core/chunk.h"

#include "voxel/core/engine.h"

namespace Dunmarl {

REGISTER_COMPONENT(Chunk)
REGISTER_COMPONENT(ChunkExtension)

void Chunk::OnCreated() {
  Reset(Index(Owner().Position()), Engine::ChunkSideLength);
  ChunkManager::RegisterChunk(*this);
  Owner().SetPosition(InWorld(0, 0, 0).ToVector3());
  if (Engine::TerrainGenerator)
    Engine::TerrainGenerator->Generate(*this, false);
  else
    VoxelsDone = Empty = true;
}

void Chunk::OnDestroyed() {
  ChunkManager::UnregisterChunk(*this);
  Unlink();
}

Voxel& Chunk::GetVoxelType(Index index) const {
  return GetVoxelInfo(index.x, index.y, index.z).GetVoxelType();
}

namespace {
Index Rounded(engine::vec3 v) {
  return {engine::RoundToInt(v.x), engine::RoundToInt(v.y), engine::RoundToInt(v.z)};
}
}  // namespace

Index Chunk::PositionToVoxelIndex(engine::vec3 position) const {
  Index cell = Rounded(position - InWorld(0, 0, 0).ToVector3());
  auto clamped = [this](int value) { return std::clamp(value, 0, SideLength - 1); };
  return {clamped(cell.x), clamped(cell.y), clamped(cell.z)};
}

Index Chunk::PositionToVoxelIndex(engine::vec3 position, engine::vec3 normal,
                                  bool returnAdjacent) const {
  position += normal * (returnAdjacent ? 0.95f : -0.05f);
  return Rounded(position - InWorld(0, 0, 0).ToVector3());
}

void ChunkExtension::OnCreated() {
  if (!Owner().Get<engine::Renderer>()) Owner().SetLayer(engine::Layer::ChunkExtensions);
}

}  // namespace Dunmarl
