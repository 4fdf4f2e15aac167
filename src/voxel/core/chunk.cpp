/*
 * Takes a chunk from its creation, where it is registered and filled, through its mesh rebuilds to
 * its storing and unloading. Refresh queues a rebuild and flags request later work, which
 * TryLateFrameUpdate carries out. A rebuild turns the pending update into isDirty, which SaveData
 * clears. Door records lie in a map beside the cells and carry a block id, by which FindDoor
 * recognises those that are out of date.
 */
#include "voxel/core/chunk.h"

#include "engine/bodies/colliders.h"
#include "engine/core/clock.h"
#include "ports/blueprints.h"
#include "voxel/core/engine.h"
#include "voxel/core/water_flow.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/stream/far_land.h"

namespace Dunmarl {

REGISTER_COMPONENT(Chunk)
REGISTER_COMPONENT(ChunkExtension)

void Chunk::OnCreated() {
  // The object arrives with the chunk's index as its position. It must be read before SetPosition
  // below replaces it with the world position of cell (0, 0, 0).
  Reset(Index(Owner().Position()), Engine::ChunkSideLength);
  ChunkManager::RegisterChunk(*this);
  Owner().SetPosition(VoxelIndexToPosition(0, 0, 0));
  if (auto* collider = Owner().Get<engine::CellCollider>()) {
    collider->count = SideLength;
    // Cells are centred on whole coordinates, so the first one starts half a unit before the
    // origin.
    collider->corner = engine::vec3(-0.5f);
    collider->solid = [this](int x, int y, int z) { return SolidHeight(x, y, z); };
  }
  FillCells();
  for (Direction face : Faces) {
    Chunk* neighbor = Neighbor(face);
    // Only a neighbour whose last mesh was built while this chunk was absent needs a new one. Its
    // bit for this chunk is that of the opposite face.
    if (neighbor && neighbor->unseenNeighbors_ >> int(Opposite(face)) & 1) neighbor->Refresh();
  }
}

void Chunk::FillCells() { ChunkDataFiles::FillCells(*this); }

void Chunk::Refresh() {
  Fresh = true;
  ChunkManager::AddChunkToUpdateQueue(*this);
}

void Chunk::OnDestroyed() {
  ChunkManager::UnregisterChunk(*this);
  // This object hangs under the chunk's parent, so it wouldn't disappear with the chunk's own
  // object.
  engine::Destroy(fishSpawnedParticles);
}

bool Chunk::AllNeighborsHaveData() const {
  return std::ranges::all_of(NeighborChunks,
                             [](auto* neighbor) { return !neighbor || neighbor->VoxelsDone; });
}

float Chunk::SolidHeight(int x, int y, int z) const {
  std::uint16_t id = GetVoxel(x, y, z);
  if (id == Engine::usefulIDs.blueprintID)
    return float(Blueprints::get().IsFloor(InWorld(x, y, z)));
  // A cell of a chunk that isn't loaded yet counts as solid, unless it is above this chunk.
  return id == NotLoaded ? float(y < SideLength) : Engine::Traits[id].solidHeight;
}

namespace {
Index Rounded(engine::vec3 v) {
  return {engine::RoundToInt(v.x), engine::RoundToInt(v.y), engine::RoundToInt(v.z)};
}
}  // namespace

Index Chunk::PositionToVoxelIndex(engine::vec3 position) const {
  Index cell = Rounded(position - VoxelIndexToPosition(0, 0, 0));
  // A position outside the chunk yields a cell on its border.
  auto inside = [this](int value) { return std::clamp(value, 0, SideLength - 1); };
  return {inside(cell.x), inside(cell.y), inside(cell.z)};
}

Index Chunk::PositionToVoxelIndex(engine::vec3 position, engine::vec3 normal,
                                  bool returnAdjacent) const {
  // The hit lies on a face between two cells. For the top face of cell 0, at 0.5, the shift gives
  // 1.45 and thus cell 1, or 0.45 and thus cell 0.
  position += normal * (returnAdjacent ? 0.95f : -0.05f);
  return Rounded(position - VoxelIndexToPosition(0, 0, 0));
}

void Chunk::SetVoxelWater(Index index, std::uint16_t data, bool updateMesh) {
  SetVoxel(index, data, updateMesh, 0);
  // The index may lead into a neighbour, so the code below uses the chunk of `cell` instead of
  // this one.
  VoxelInfo cell(index, *this);
  const std::uint16_t water = Engine::usefulIDs.waterBlockID;
  if (!cell || data != water) return;
  // Water below sea level that touches the sea becomes part of it, and floods all empty cells that
  // it can reach.
  const auto* land = Engine::TerrainGenerator.Get();
  const bool isDeep = land && cell.Position().y < float(land->waterHeight);
  if (isDeep && std::ranges::any_of(Faces, [&](Direction side) {
        return side != Direction::down &&
               IsWideWater(*cell.chunk, cell.index.GetAdjacentIndex(side), water);
      }))
    return ChunkManager::StartWater(*cell.chunk, cell.index);
  RunDown(*cell.chunk, cell.index, water,
          [](std::uint16_t id) { return Engine::GetVoxelType(id).GivesWay(); });
}

Chunk::doorState* Chunk::FindDoor(int rawIndex) {
  auto door = doorsStates.find(rawIndex);
  bool isCurrent = door != doorsStates.end() && door->second.block == GetVoxelSimple(rawIndex);
  return isCurrent ? &door->second : nullptr;
}

bool Chunk::IsOpenDoor(int rawIndex) const {
  const auto door = doorsStates.find(rawIndex);
  return door != doorsStates.end() && door->second.doorOpen &&
         door->second.block == GetVoxelSimple(rawIndex);
}

void Chunk::AddDoor(int rawIndex, std::uint8_t rotation) {
  // A current record is kept, so an open door isn't reset to closed.
  if (!FindDoor(rawIndex)) ChangeDoorBasicRoot(rawIndex, rotation);
}

bool Chunk::OpenDoor(int rawIndex) {
  // This ensures a record for the present block. A door used for the first time thus starts
  // closed, becomes open and returns false.
  AddDoor(rawIndex, GetVoxelRotationSimple(rawIndex));
  bool& open = doorsStates[rawIndex].doorOpen;
  open = !open;
  return !open;
}

void Chunk::ChangeDoorBasicRoot(int rawIndex, std::uint8_t rotation) {
  doorsStates[rawIndex] = {false, rotation, GetVoxelSimple(rawIndex)};
}

void Chunk::CloseLogicDoor(int rawIndex) {
  if (auto* door = FindDoor(rawIndex)) SetRotation(rawIndex, door->doorRotation);
}

std::vector<std::uint8_t> Chunk::RotationsToStore() const {
  auto rotations = VoxelRotation;
  // A door closed at 1 and open at 2 is stored as 1, while the live cell keeps 2.
  for (const auto& [cell, door] : doorsStates)
    if (door.doorOpen && door.block == GetVoxelSimple(cell)) rotations[cell] = door.doorRotation;
  return rotations;
}

void Chunk::TryUpdate() {
  Chunk* below = Neighbor(Direction::down);
  // Without a filled chunk below, nothing is marked, so a later call tries again.
  if (Spawned || !below || !below->VoxelsDone) return;
  Spawned = true;
  ChunkManager::ChunkSpawned(*this);
  if (hasWater && spawnFishesParticles && fishParticlesSpawner && ChunkIndex.y == 0)
    StartRoutine(SpawnFishes());
}

engine::Routine Chunk::SpawnFishes() {
  co_await engine::Seconds(2);
  fishSpawnedParticles = engine::Instantiate(*fishParticlesSpawner, Owner().Parent());
  fishSpawnedParticles->SetPosition(Owner().Position());
}

void Chunk::TryLateFrameUpdate() {
  if (Engine::EnableChunkTimeout && EnableTimeout) {
    Lifetime += engine::Clock::Delta();
    if (Lifetime > Engine::ChunkTimeout) FlaggedToRemove = true;
  }
  // The rebuild precedes the removal because it sets isDirty, which tells the save that there are
  // changes.
  if (FlaggedToUpdate && !DisableMesh && Engine::GenerateMeshes) RebuildMesh();
  // A chunk over the limit keeps its flag and waits for a later frame.
  if (FlaggedToRemove && ChunkManager::SavesThisFrame < Engine::MaxChunkSaves) RemoveChunk();
}

void Chunk::RebuildMesh() {
  Fresh = false;
  // FarLand must be told before the next line clears the flag. A rebuild without a pending update
  // neither reports a change nor makes the chunk dirty.
  if (FlaggedToUpdate) FarLand::Changed(*this);
  isDirty |= std::exchange(FlaggedToUpdate, false);
  FindWater(Engine::usefulIDs.waterBlockID);
  unseenNeighbors_ = 0;
  for (Direction face : Faces)
    if (!Neighbor(face)) unseenNeighbors_ |= 1u << int(face);
  if (Engine::MeshCreator) Engine::MeshCreator->Generate(*this, !ignoreVoxelEventsOnNextRebuild);
  ignoreVoxelEventsOnNextRebuild = false;
  if (auto* collider = Owner().Get<engine::CellCollider>()) collider->Changed();
}

void Chunk::RemoveChunk() {
  if (Engine::SaveVoxelData) {
    SaveData();
    ++ChunkManager::SavesThisFrame;
  }
  // Listeners are told while the chunk is still registered and its object exists.
  ChunkManager::ChunkDespawned(*this);
  ChunkManager::UnregisterChunk(*this);
  engine::Destroy(&Owner());
}

void Chunk::SaveData() {
  ChunkDataFiles::SaveData(*this);
  isDirty = false;
}

int Chunk::CountVertices() const {
  std::size_t count = 0;
  for (auto* model : Owner().GetAllInChildren<engine::Model>())
    if (model->mesh) count += model->mesh->vertices.size();
  return static_cast<int>(count);
}

void ChunkExtension::OnCreated() {
  // A child with a renderer keeps the layer that it has.
  if (!Owner().Get<engine::Renderer>()) Owner().SetLayer(engine::Layer::ChunkExtensions);
}

}  // namespace Dunmarl
