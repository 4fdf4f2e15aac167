// A loaded chunk: its cells, its mesh and its doors.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/template.h"
#include "voxel/core/chunk_cells.h"
#include "voxel/core/voxel_info.h"

namespace Dunmarl {

/// One cube of the world, as an object in the scene. ChunkManager instantiates it from a template.
/// Its cells are filled at once, from the stored world or by the terrain generator; its mesh is
/// built later.
class Chunk : public engine::Component, public ChunkCells {
 public:
  bool spawnFishesParticles = true;
  std::shared_ptr<engine::Template> fishParticlesSpawner;
  DESCRIBE(Chunk, engine::Component, spawnFishesParticles, fishParticlesSpawner)

  bool Fresh = true;     // the chunk waits for its first mesh, or for a new one after Refresh
  bool Spawned = false;  // ChunkManager::ChunkSpawned was raised for this chunk
  /// True if the cells have changed since the chunk was last stored. It is set by the mesh rebuild
  /// that shows the change.
  bool isDirty = false;
  /// The chunk unloads after Engine::ChunkTimeout seconds, if timeouts are enabled.
  bool EnableTimeout = false;
  bool DisableMesh = false;  // the chunk has cells but builds no mesh
  /// The chunk unloads at the end of a frame, as soon as Engine::MaxChunkSaves allows.
  bool FlaggedToRemove = false;
  float Lifetime = 0;  // seconds for which EnableTimeout has been set
  /// Skips the blocks' OnBlockRebuilded callbacks at the next mesh rebuild, which clears the flag.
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
  /// Returns the cell of this chunk that is nearest to a world position.
  Index PositionToVoxelIndex(engine::vec3 position) const;
  /// For a raycast hit: returns the cell that was hit or, with `returnAdjacent`, the cell in front
  /// of the face. The result may lie outside this chunk.
  Index PositionToVoxelIndex(engine::vec3 position, engine::vec3 normal, bool returnAdjacent) const;
  /// Writes the block id `data` into a cell. If it is water, it flows from there: a few cells
  /// sideways, and down without limit. Where it touches the sea below sea level, it floods all
  /// connected empty cells instead, which may take several frames.
  void SetVoxelWater(Index index, std::uint16_t data, bool updateMesh);

  // Doors. The chunk tracks the doors that were used. An open door is stored as closed.
  struct doorState {
    bool doorOpen = false;
    std::uint8_t doorRotation = 0;  // the cell's rotation while the door is closed
    /// The door's block id. The state is ignored once the cell holds another block.
    std::uint16_t block = 0;
  };
  /// Records that the cell holds a closed door with this rotation, unless its door is already
  /// known.
  void AddDoor(int rawIndex, std::uint8_t rotation);
  /// Toggles the recorded state of the cell's door between open and closed, without turning the
  /// block. Returns true if it is closed now.
  bool OpenDoor(int rawIndex);
  bool GetDoorState(int rawIndex) const { return doorsStates.at(rawIndex).doorOpen; }
  /// Whether the cell holds an open door, which creatures can walk through.
  bool IsOpenDoor(int rawIndex) const;
  std::uint8_t GetDoorBasicRoot(int rawIndex) const {
    return doorsStates.at(rawIndex).doorRotation;
  }
  void ChangeDoorBasicRoot(int rawIndex, std::uint8_t rotation);
  /// Turns the cell's block back to the rotation of the closed door. The recorded open state and
  /// the mesh don't change.
  void CloseLogicDoor(int rawIndex);
  void ForgetDoor(int rawIndex) { doorsStates.erase(rawIndex); }
  /// Returns a copy of VoxelRotation in which all doors are closed.
  std::vector<std::uint8_t> RotationsToStore() const;

  /// Queues the chunk for a mesh rebuild.
  void Refresh();
  void FlagToRemove() { FlaggedToRemove = true; }
  /// Rebuilds the mesh and the colliders at once.
  void RebuildMesh();
  /// Unloads the chunk: stores its changes, raises ChunkDespawned and destroys its object.
  void RemoveChunk();
  /// If the chunk changed, writes it to the store's unsaved chunks, which the next save takes over.
  void SaveData();
  /// Counts the vertices of the chunk's mesh and of all models below it.
  int CountVertices() const;

  // Called by ChunkManager
  /// Raises ChunkSpawned, once, as soon as the chunk below has its cells.
  void TryUpdate();
  /// Rebuilds or unloads the chunk if it is flagged for that.
  void TryLateFrameUpdate();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void FillCells();
  doorState* FindDoor(int rawIndex);
  float SolidHeight(int x, int y, int z) const;
  engine::Routine SpawnFishes();

  std::map<int, doorState> doorsStates;
  /// A bit for each Direction in which there was no neighbouring chunk at the last mesh rebuild.
  unsigned unseenNeighbors_ = 0;
  engine::Ref<engine::Object> fishSpawnedParticles;
};

/// Marks a chunk's child object that has colliders of its own, so that a ray that hits it counts as
/// hitting the chunk.
class ChunkExtension : public engine::Component {
 public:
  DESCRIBE(ChunkExtension, engine::Component)
  void OnCreated() override;
};

}  // namespace Dunmarl
