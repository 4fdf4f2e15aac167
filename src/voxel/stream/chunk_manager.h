// Streams chunks: loads those around the player and unloads those that are far away.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/template.h"
#include "engine/graphics/material.h"
#include "engine/graphics/texture.h"
#include "voxel/core/chunk.h"

namespace Dunmarl {

class Voxel;

/// A component on the Engine's object. It loads the chunks around a position, nearest first, each
/// with its neighbours so that its mesh knows what is beside it. It works after drawing, in the
/// time left of each frame, and loads at least one chunk a frame. Near chunks may lower the frame
/// rate to Engine::MinTargetFPS, far ones only to MaxTargetFPS.
class ChunkManager : public engine::Component {
 public:
  /// The template of all chunks, whose renderer gets the materials of all blocks.
  std::shared_ptr<engine::Template> ChunkObject;
  /// The texture atlas with the blocks' tiles.
  std::shared_ptr<engine::Texture> tileset;
  DESCRIBE(ChunkManager, engine::Component, ChunkObject, tileset)

  /// All loaded chunks, by their ChunkIndex.
  static inline std::unordered_map<Index, Chunk*> Chunks;
  /// Returns the chunk at this chunk index, or null if it isn't loaded.
  static Chunk* GetChunkComponent(Index index);
  static Chunk* GetChunkComponent(int x, int y, int z) { return GetChunkComponent({x, y, z}); }

  /// Raised once a chunk and the one below it have their cells, so that creatures and objects can
  /// spawn there.
  static inline engine::Event<Chunk&> ChunkSpawned;
  /// Raised just before a chunk is unloaded, so that what stands in it can despawn.
  static inline engine::Event<Chunk&> ChunkDespawned;

  /// Starts streaming. Call it once the player is in the world.
  void StartChunkSpawning();
  /// Starts loading the chunks around the chunk index `center`, and unloading those far from it.
  /// The work is spread over the next frames.
  static void SpawnChunks(Index center);
  /// Returns the chunk, loading or generating it now if necessary; no server is involved. A chunk
  /// loaded this way has no mesh until the player comes near, and may time out
  /// (Chunk::EnableTimeout).
  static Chunk& SpawnChunkFromServer(Index index);
  /// Destroys all chunks without storing them, and stops streaming until StartChunkSpawning.
  void RemoveAllChunks();

  static inline bool Initialized = false;  // true while streaming is on
  /// Whether chunks are still being loaded around the last requested position.
  bool SpawningChunks() const { return loading_.Running(); }
  static inline int SavesThisFrame = 0;

  /// Gives the chunk template's renderer every material that some block uses, and sets each block's
  /// VSubmeshIndex.
  void InitMaterials(const std::vector<engine::Ref<Voxel>>& voxels);
  /// Sets the texture of all materials with "Sheet" in their name.
  void SetTileset(std::shared_ptr<engine::Texture> texture);
  /// The width of one tile of the tileset in pixels; 0 without a tileset.
  float sizeOfBlock() const;

  // Called by chunks
  static void RegisterChunk(Chunk& chunk);
  static void UnregisterChunk(Chunk& chunk);
  static void AddChunkToUpdateQueue(Chunk& chunk);
  /// Starts a flood from a cell. It spreads over this frame and the following ones.
  static void StartWater(Chunk& chunk, Index cell);

  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  Chunk& CreateChunk(Index index);
  void TrySpawnChunks(Index center);
  void StartSpawnChunks(Index center);
  engine::Routine SpawnMissingChunks(Index center, int range);
  engine::Routine ProcessChunkQueueLoop();
  bool InitChunk(Index index);
  static bool ProcessChunkQueue();
  static std::vector<engine::Ref<Chunk>> FindFarChunks(Index center);
  static void ShowEmptyChunks();
  /// Draws each material once out of sight. GPU drivers compile a shader when it is first used,
  /// which would otherwise delay the first visible chunk.
  static void DrawMaterialsOnce(const std::vector<std::shared_ptr<engine::Material>>& materials);

  engine::RunningRoutine loading_, meshing_;
  /// The chunk index to load around next, once the loading routine `loading_` has stopped.
  std::optional<Index> lastRequest_;
  /// The chunk index to finish loading around when the game is unpaused; while it is paused, only
  /// the nearest chunks load.
  std::optional<Index> pausedCenter_;
  bool stopSpawning_ = false;

  /// Chunks that wait for their first mesh.
  static inline std::vector<engine::Ref<Chunk>> updateQueue;
  /// Chunks to check for whether the ChunkSpawned event can now be raised for them.
  static inline std::vector<engine::Ref<Chunk>> toSpawn;
};

/// A component on the player: chunks are loaded around its position.
class ChunkLoader : public engine::Component {
 public:
  DESCRIBE(ChunkLoader, engine::Component)
  void OnFrame() override;

 private:
  std::optional<Index> lastPos_;
};

}  // namespace Dunmarl
