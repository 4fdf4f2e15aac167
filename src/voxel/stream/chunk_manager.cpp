#include "voxel/stream/chunk_manager.h"

#include <stdexcept>

#include "engine/core/log.h"

namespace Dunmarl {

REGISTER_COMPONENT(ChunkManager)

Chunk* ChunkManager::GetChunkComponent(Index index) {
  auto found = Chunks.find(index);
  return found == Chunks.end() ? nullptr : found->second;
}

Chunk& ChunkManager::CreateChunk(Index index) {
  if (Chunk* there = GetChunkComponent(index)) return *there;
  return *engine::Instantiate(ChunkObject->Prototype(), index.ToVector3(), engine::NoTurn, &Owner())
              .Get<Chunk>();
}

void ChunkManager::RegisterChunk(Chunk& chunk) {
  if (!Chunks.emplace(chunk.ChunkIndex, &chunk).second)
    throw std::logic_error("There is a chunk at " + chunk.ChunkIndex.ToString() + " already");
  for (Direction face : Faces)
    if (Chunk* neighbor = GetChunkComponent(chunk.ChunkIndex.GetAdjacentIndex(face)))
      chunk.Link(face, *neighbor);
}

void ChunkManager::UnregisterChunk(Chunk& chunk) {
  auto found = Chunks.find(chunk.ChunkIndex);
  if (found != Chunks.end() && found->second == &chunk) Chunks.erase(found);
}

}  // namespace Dunmarl
