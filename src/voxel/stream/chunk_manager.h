// Brings the chunks around the player, and takes them away again.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/template.h"
#include "engine/graphics/texture.h"
#include "voxel/core/chunk.h"

namespace Dunmarl {

class Voxel;

/// On the engine's object.
class ChunkManager : public engine::Component {
 public:
  /// The template of all chunks, whose renderer has the materials of all blocks.
  std::shared_ptr<engine::Template> ChunkObject;
  /// The picture with the blocks' tiles.
  std::shared_ptr<engine::Texture> tileset;
  DESCRIBE(ChunkManager, engine::Component, ChunkObject, tileset)

  /// Every chunk there is, by its ChunkIndex.
  static inline std::unordered_map<Index, Chunk*> Chunks;
  /// None if it isn't loaded.
  static Chunk* GetChunkComponent(Index index);
  static Chunk* GetChunkComponent(int x, int y, int z) { return GetChunkComponent({x, y, z}); }

  /// The chunk and the one below it have their cells: whatever lives there can come back.
  static inline engine::Event<Chunk&> ChunkSpawned;
  /// The chunk is about to go, with all that stands on it.
  static inline engine::Event<Chunk&> ChunkDespawned;

  /// The chunk at a place, made now if it isn't loaded.
  Chunk& CreateChunk(Index index);

  static void RegisterChunk(Chunk& chunk);
  static void UnregisterChunk(Chunk& chunk);
};

}  // namespace Dunmarl
