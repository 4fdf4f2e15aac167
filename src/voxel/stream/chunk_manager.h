// Brings the chunks around the player, and takes them away again.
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

/// On the engine's object. A spawning sequence makes the chunks around a place, nearest first, each
/// with all its neighbours, so that its mesh knows what is beside it. The work is done after
/// drawing, in the time that is left of each frame: near the player down to Engine::MinTargetFPS,
/// farther away down to MaxTargetFPS, and at least one chunk a frame.
class ChunkManager : public engine::Component {
 public:
  /// The template of all chunks, whose renderer gets the materials of all blocks.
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

  /// Lets chunks come; the player is in the world.
  void StartChunkSpawning();
  /// Brings the chunks around one, and removes those that are far from it.
  static void SpawnChunks(Index center);
  /// The chunk at a place, made now if need be. It has cells alone, until the player comes near.
  static Chunk& SpawnChunkFromServer(Index index);
  /// Without saving them. None come until StartChunkSpawning.
  void RemoveAllChunks();

  static inline bool Initialized = false;  // after StartChunkSpawning
  /// Chunks are being made.
  bool SpawningChunks() const { return sequence_.Running(); }
  static inline int SavesThisFrame = 0;

  /// Gives the chunks' renderer one material for each that some block has, and the blocks their
  /// place among them.
  void InitMaterials(const std::vector<engine::Ref<Voxel>>& voxels);
  /// Shown by all materials with "Sheet" in their name.
  void SetTileset(std::shared_ptr<engine::Texture> texture);
  /// Width of a tile in pixels.
  float sizeOfBlock() const;

  // For chunks
  static void RegisterChunk(Chunk& chunk);
  static void UnregisterChunk(Chunk& chunk);
  static void AddChunkToUpdateQueue(Chunk& chunk);
  /// Water runs on from a cell, in this frame and the next ones.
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
  /// Where nobody sees it: graphics drivers prepare a material when it is first drawn, and the
  /// first ground would have to wait for them.
  static void DrawMaterialsOnce(const std::vector<std::shared_ptr<engine::Material>>& materials);

  engine::RunningRoutine sequence_, draining_;
  std::optional<Index> lastRequest_;  // waits for the running sequence to stop
  std::optional<Index> halfDone_;     // while the game is paused, only the nearest chunks come
  bool stopSpawning_ = false;

  static inline std::vector<engine::Ref<Chunk>> updateQueue;  // for their first mesh
  static inline std::vector<engine::Ref<Chunk>> toSpawn;      // may be ready for ChunkSpawned
};

/// On the player: chunks follow it.
class ChunkLoader : public engine::Component {
 public:
  DESCRIBE(ChunkLoader, engine::Component)
  void OnFrame() override;

 private:
  std::optional<Index> lastPos_;
};

}  // namespace Dunmarl
