// A chunk in the scene.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/template.h"
#include "voxel/core/chunk_cells.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// Shows and keeps one cube of the world. ChunkManager makes it, as a copy of its template; it
/// fills its cells at once, from the stored world or from the landscape, and is drawn later.
class Chunk : public engine::Component, public ChunkCells {
 public:
  bool spawnFishesParticles = true;
  std::shared_ptr<engine::Template> fishParticlesSpawner;
  DESCRIBE(Chunk, engine::Component, spawnFishesParticles, fishParticlesSpawner)

  bool Fresh = true;             // waits for its first mesh, or for a better one
  bool Spawned = false;          // ChunkManager::ChunkSpawned told of it
  bool isDirty = false;          // was changed: the next save stores it
  bool EnableTimeout = false;    // goes after Engine::ChunkTimeout
  bool DisableMesh = false;      // holds cells alone
  bool FlaggedToRemove = false;  // goes as soon as it can be saved
  float Lifetime = 0;            // seconds, counted while EnableTimeout is set
  /// Blueprints are placed without waking their blocks.
  bool ignoreVoxelEventsOnNextRebuild = false;

  Chunk* Neighbor(Direction face) const { return static_cast<Chunk*>(NeighborChunks[int(face)]); }
  bool AllNeighborsHaveData() const;

  // Cells. Coordinates outside of the chunk lead into its neighbours.
  VoxelInfo GetVoxelInfo(int x, int y, int z) const { return {{x, y, z}, *this}; }
  VoxelInfo GetVoxelInfoFromIndex(Index index) const { return {index, *this}; }
  Voxel& GetVoxelType(Index index) const { return VoxelInfo(index, *this).GetVoxelType(); }
  engine::vec3 VoxelIndexToPosition(Index i) const { return VoxelIndexToPosition(i.x, i.y, i.z); }
  engine::vec3 VoxelIndexToPosition(int x, int y, int z) const {
    return InWorld(x, y, z).ToVector3();
  }
  /// The nearest cell of this chunk.
  Index PositionToVoxelIndex(engine::vec3 position) const;
  /// For a point on a face: the cell behind it, or the one before it. May lie outside.
  Index PositionToVoxelIndex(engine::vec3 position, engine::vec3 normal, bool returnAdjacent) const;
  /// Writes a cell. Water runs on from it: a few cells aside, and down without limit. Where the sea
  /// comes in, it fills all that lies deeper than its surface; a great flood takes some frames.
  void SetVoxelWater(Index index, std::uint16_t data, bool updateMesh);

  // Doors. The chunk remembers which cells hold one that was used; the rotation of an open one is
  // not stored with the world.
  struct doorState {
    bool doorOpen = false;
    std::uint8_t doorRotation = 0;  // while it is closed
    std::uint16_t block = 0;        // the door; nothing counts any more when it is gone
  };
  /// Begins with a closed door, unless the cell is known.
  void AddDoor(int rawIndex, std::uint8_t rotation);
  /// Opens a closed door and closes an open one. True if it is closed now.
  bool OpenDoor(int rawIndex);
  bool GetDoorState(int rawIndex) const { return doorsStates.at(rawIndex).doorOpen; }
  /// Whoever walks there gets through.
  bool IsOpenDoor(int rawIndex) const;
  std::uint8_t GetDoorBasicRoot(int rawIndex) const {
    return doorsStates.at(rawIndex).doorRotation;
  }
  void ChangeDoorBasicRoot(int rawIndex, std::uint8_t rotation);
  /// Gives the cell the rotation of the closed door.
  void CloseLogicDoor(int rawIndex);
  void ForgetDoor(int rawIndex) { doorsStates.erase(rawIndex); }
  /// VoxelRotation with all doors closed.
  std::vector<std::uint8_t> RotationsToStore() const;

  /// Puts it into the queue for a mesh.
  void Refresh();
  void FlagToRemove() { FlaggedToRemove = true; }
  /// Makes the mesh anew, now.
  void RebuildMesh();
  /// Saves and destroys it. Does nothing while the world is being saved.
  void RemoveChunk();
  /// Keeps its text for the next save, if it was changed.
  void SaveData();
  /// Of all meshes that show it.
  int CountVertices() const;

  // For ChunkManager
  void TrySpawn();
  void TryLateFrameUpdate();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void FillCells();
  doorState* FindDoor(int rawIndex);
  float SolidHeight(int x, int y, int z) const;
  engine::Routine SpawnFishes();

  std::map<int, doorState> doorsStates;
  unsigned unseenNeighbors_ = 0;  // a bit for each that was missing when the mesh was made
  engine::Ref<engine::Object> fishSpawnedParticles;
};

/// On an object below a chunk that has colliders of its own: rays that hit it hit the chunk.
class ChunkExtension : public engine::Component {
 public:
  DESCRIBE(ChunkExtension, engine::Component)
  void OnCreated() override;
};

}  // namespace Dunmarl
