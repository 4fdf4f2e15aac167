// A chunk in the scene.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/template.h"
#include "engine/graphics/renderer.h"
#include "voxel/core/chunk_cells.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

class ChunkDataFiles;

/// Shows and keeps one cube of the world. ChunkManager makes it, as a copy of its template; it
/// fills its cells at once, from the stored world or from the landscape, and is drawn later.
class Chunk : public engine::Component, public ChunkCells {
 public:
  bool spawnFishesParticles = true;
  std::shared_ptr<engine::Template> fishParticlesSpawner;
  /// Holds what a mesh creator can't fit into the chunk's own mesh.
  std::shared_ptr<engine::Template> MeshContainer;
  DESCRIBE(Chunk, engine::Component, spawnFishesParticles, fishParticlesSpawner, MeshContainer)

  bool Fresh = true;     // has not had its first mesh yet
  bool Spawned = false;  // the chunk below is there too, and others were told
  bool isDirty = false;  // differs from what is stored or would grow again
  bool EnableTimeout = false, DisableMesh = false, FlaggedToRemove = false;
  float Lifetime = 0;  // seconds, counted while EnableTimeout is set
  /// Blueprints are placed without waking their blocks.
  bool ignoreVoxelEventsOnNextRebuild = false;

  Chunk* Neighbor(Direction face) const { return static_cast<Chunk*>(NeighborChunks[int(face)]); }

  // Cells. Coordinates outside of the chunk lead into its neighbours.
  VoxelInfo GetVoxelInfo(int x, int y, int z) const { return {{x, y, z}, *this}; }
  VoxelInfo GetVoxelInfoFromIndex(Index index) const { return {index, *this}; }
  Voxel& GetVoxelType(Index index) const;
  engine::vec3 VoxelIndexToPosition(Index index) const {
    return InWorld(index.x, index.y, index.z).ToVector3();
  }
  engine::vec3 VoxelIndexToPosition(int x, int y, int z) const {
    return InWorld(x, y, z).ToVector3();
  }
  /// The nearest cell of this chunk.
  Index PositionToVoxelIndex(engine::vec3 position) const;
  /// For a point on a face: the cell behind it, or the one before it. May lie outside.
  Index PositionToVoxelIndex(engine::vec3 position, engine::vec3 normal, bool returnAdjacent) const;

  void FlagToRemove() { FlaggedToRemove = true; }

  void OnCreated() override;
  void OnDestroyed() override;
};

/// On an object below a chunk that has colliders of its own: rays that hit it hit the chunk.
class ChunkExtension : public engine::Component {
 public:
  DESCRIBE(ChunkExtension, engine::Component)
  void OnCreated() override;
};

}  // namespace Dunmarl
