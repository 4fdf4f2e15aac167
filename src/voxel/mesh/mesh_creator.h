// Makes the meshes of chunks.
#pragma once

#include <memory>
#include <span>

#include "engine/graphics/material.h"

namespace Dunmarl {

class Chunk;

/// A role of a component on the engine's object; one instance serves all chunks. The engine takes
/// the class ChunkMeshCreator or GreedyMeshCreator, as its meshing algorithm says.
///
/// Generate gives the chunk's object its mesh and materials, and the mesh of its MeshCollider: that
/// is for blocks with other shapes than a box alone. The chunk's CellCollider reads boxes itself.
class IMeshCreator {
 public:
  virtual ~IMeshCreator() = default;

  virtual void Init() = 0;
  /// The materials that the blocks' `VSubmeshIndex` counts through.
  virtual void InitSubmeshArrays(std::span<const std::shared_ptr<engine::Material>> sharedMaterials,
                                 Chunk& chunkTemplate) = 0;
  /// With `triggerVoxelEvents`, the blocks' own OnBlockRebuilded run first (see PrepareChunk).
  virtual void Generate(Chunk& chunk, bool triggerVoxelEvents) = 0;
  /// Writes the capacities of the work lists as warnings.
  virtual void LogSizes() = 0;
};

/// What every Generate begins with. Destroys the objects that the last mesh and the blocks'
/// behaviours put below the chunk, except those with the tag "DontDestroyOnRebild", and lets the
/// behaviours make theirs anew. They may change cells: read those afterwards.
void PrepareChunk(Chunk& chunk, bool triggerVoxelEvents);

}  // namespace Dunmarl
