// Makes the meshes of chunks.
#pragma once

#include <memory>
#include <span>

#include "engine/graphics/material.h"

namespace Dunmarl {

class Chunk;

/// The interface of a mesher: a component on the Engine's object that serves all chunks.
/// Engine::meshingAlgorithm chooses ChunkMeshCreator or GreedyMeshCreator.
///
/// Generate gives the chunk's object its mesh and materials. It also fills the MeshCollider, but
/// only with blocks that aren't boxes: the chunk's CellCollider reads boxes from the cells.
class IMeshCreator {
 public:
  virtual ~IMeshCreator() = default;

  virtual void Init() = 0;
  /// Sets up one submesh for each material. A block's `VSubmeshIndex` is an index into
  /// `sharedMaterials`.
  virtual void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>> sharedMaterials,
                                 Chunk& chunkTemplate) = 0;
  /// Builds the chunk's mesh. With `triggerVoxelEvents`, the blocks' OnBlockRebuilded callbacks run
  /// first (see PrepareChunk).
  virtual void Generate(Chunk& chunk, bool triggerVoxelEvents) = 0;
  /// Logs the capacities of the scratch arrays as warnings.
  virtual void LogSizes() = 0;
};

/// Destroys the chunk's child objects, except those tagged "DontDestroyOnRebild", before its mesh
/// is rebuilt. With `triggerVoxelEvents`, the blocks' behaviours then create theirs again. They may
/// change cells, so read the cells afterwards.
void PrepareChunk(Chunk& chunk, bool triggerVoxelEvents);

}  // namespace Dunmarl
