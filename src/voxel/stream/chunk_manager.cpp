/*
 * Loads chunks in growing rings around a center and removes far ones, in a routine that waits for
 * the next frame whenever frameTime says that time is up. ChunkLoader requests a new center when
 * its chunk index changes; a request during a load stops that load, and OnFrame then starts the
 * latest one. Chunks that need a mesh pass through updateQueue, which the loading routine empties
 * itself, or ProcessChunkQueueLoop if no load is running.
 */
#include "voxel/stream/chunk_manager.h"

#include <iomanip>
#include <stdexcept>

#include "common/core/easing.h"
#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/window.h"
#include "engine/input/input.h"
#include "voxel/core/engine.h"
#include "voxel/core/water_flow.h"
#include "voxel/store/chunk_data_files.h"

namespace Dunmarl {

REGISTER_COMPONENT(ChunkManager)
REGISTER_COMPONENT(ChunkLoader)

namespace {

WaterFlow water;
constexpr int WaterCellsInAFrame = 50000;

/// Limits the time that a frame spends on chunks, so that the frame rate doesn't drop. If drawing
/// alone takes too long, chunks still get a minimum of time in each frame.
struct FrameTime {
  // Each frame may spend this many seconds on chunks, even if it is late already.
  static constexpr double MinTime = 0.004;
  double start = 0;    // when the frame started
  double begun = 0;    // when the frame's work on chunks started
  double checked = 0;  // when IsUp was last called
  std::int64_t frame = -1;

  /// Whether this frame's time for chunks is up, if the next chunk takes as long as the last one.
  /// `ring` is the distance of the next chunk from the player, in chunks: the frame may take longer
  /// for near ones.
  bool IsUp(int ring) {
    double now = engine::Clock::SinceStart();
    // The first call in a frame restarts both times, so `last` is then 0.
    if (std::exchange(frame, engine::Clock::FrameCount()) != engine::Clock::FrameCount())
      begun = checked = now;
    double last = now - std::exchange(checked, now);
    // With a MaxFrameTime of 0.017, a frame that started at 0 but began on chunks at 0.015 may
    // work until 0.019. At 0.018, after a chunk that took 0.002, the next would end at 0.020, so
    // time is up.
    return now + last >= std::max(start + MaxFrameTime(ring), begun + MinTime);
  }
  /// Returns how many seconds after its start a frame must stop loading chunks at this distance.
  static float MaxFrameTime(int ring) {
    using namespace Common::Utils;
    // With targets of 30 and 60 frames a second, ring 0 may use about 33 ms and the ring at
    // ChunkSpawnDistance about 17 ms.
    return Easing::Ease(EaseType::InOutQuad, 1.0f / std::max(Engine::MinTargetFPS, 1),
                        1.0f / std::max(Engine::MaxTargetFPS, 1),
                        float(ring) / std::max(Engine::ChunkSpawnDistance, 1));
  }
} frameTime;

const engine::LoopStep frameBegins{engine::Phase::Input,
                                   [] { frameTime.start = engine::Clock::SinceStart(); }};

}  // namespace

// The table of loaded chunks

Chunk* ChunkManager::GetChunkComponent(Index index) {
  auto found = Chunks.find(index);
  // An entry whose chunk is no longer alive counts as not loaded, so RegisterChunk may replace it.
  return found != Chunks.end() && found->second->Alive() ? found->second : nullptr;
}

void ChunkManager::RegisterChunk(Chunk& chunk) {
  if (GetChunkComponent(chunk.ChunkIndex))
    throw std::logic_error("There is a chunk at " + chunk.ChunkIndex.ToString() + " already");
  Chunks[chunk.ChunkIndex] = &chunk;
  for (Direction face : Faces)
    if (Chunk* neighbor = GetChunkComponent(chunk.ChunkIndex.GetAdjacentIndex(face)))
      chunk.Link(face, *neighbor);
  toSpawn.push_back(chunk);
  // The chunk above may have been waiting for this one, as ChunkSpawned needs the cells of the
  // chunk below.
  if (Chunk* above = chunk.Neighbor(Direction::up)) toSpawn.push_back(*above);
}

void ChunkManager::UnregisterChunk(Chunk& chunk) {
  auto found = Chunks.find(chunk.ChunkIndex);
  // Another chunk may have taken over the index by now, and its entry must stay.
  if (found != Chunks.end() && found->second == &chunk) Chunks.erase(found);
  chunk.Unlink();
  if (water.Running()) water.Forget(chunk);
}

Chunk& ChunkManager::CreateChunk(Index index) {
  return *engine::Instantiate(ChunkObject->Prototype(), index.ToVector3(), engine::NoTurn, &Owner())
              .Get<Chunk>();
}

// Streaming

void ChunkManager::StartChunkSpawning() { Initialized = true; }

void ChunkManager::SpawnChunks(Index center) {
  if (Engine::ChunkManagerInstance) Engine::ChunkManagerInstance->TrySpawnChunks(center);
}

void ChunkManager::TrySpawnChunks(Index center) {
  if (!loading_.Running()) return StartSpawnChunks(center);
  // A later request overwrites this one, so just the latest is loaded once the routine has
  // stopped.
  lastRequest_ = center;
  stopSpawning_ = true;
}

void ChunkManager::StartSpawnChunks(Index center) {
  bool paused = engine::Clock::Scale() == 0;
  lastRequest_.reset();
  // OnFrame loads the full range around this center when the clock runs again. With a range of 9,
  // a paused game gets 4.
  pausedCenter_ = paused ? std::optional(center) : std::nullopt;
  stopSpawning_ = false;
  int range = Engine::ChunkSpawnDistance;
  loading_ = StartRoutine(SpawnMissingChunks(center, paused ? range / 2 : range));
}

std::vector<engine::Ref<Chunk>> ChunkManager::FindFarChunks(Index center) {
  std::vector<engine::Ref<Chunk>> far;
  for (const auto& [index, chunk] : Chunks) {
    // With distances 8 and 2 the limit is 10, or 11 for a chunk that isn't Spawned. At an offset
    // of (9, 0, 6) the squares add up to 117, so a spawned chunk is removed (over 100) and another
    // stays (up to 121).
    int limit = Engine::ChunkSpawnDistance + Engine::ChunkDespawnDistance + !chunk->Spawned;
    Index offset = index - center;
    if (offset.x * offset.x + offset.z * offset.z > limit * limit || std::abs(offset.y) > limit)
      far.push_back(*chunk);
  }
  return far;
}

engine::Routine ChunkManager::SpawnMissingChunks(Index center, int range) {
  co_await engine::EndOfFrame();
  if (stopSpawning_) co_return;
  for (const auto& chunk : FindFarChunks(center)) {
    // Chunks may have been destroyed while the routine waited between frames, which leaves their
    // reference empty.
    if (chunk) chunk->RemoveChunk();
    if (frameTime.IsUp(range / 2)) co_await engine::EndOfFrame();
    if (stopSpawning_) co_return;
  }
  for (int ring = 0; ring <= range; ++ring)
    for (int y = -ring; y <= ring; ++y)
      for (int x = -ring; x <= ring; ++x)
        for (int z = -ring; z <= ring; ++z) {
          // Each ring walks its whole cube again, 125 places for ring 2, but InitChunk returns
          // false for chunks that are no longer Fresh. Across x and z the cube is cut to a circle.
          if (x * x + z * z > range * range || !InitChunk(center + Index(x, y, z))) continue;
          // Empties updateQueue before the next chunk is begun. The time is checked before each
          // entry, but not again after a wait, so a late frame still makes progress.
          do {
            if (frameTime.IsUp(ring)) co_await engine::EndOfFrame();
            if (stopSpawning_) co_return;
          } while (ProcessChunkQueue());
        }
}

bool ChunkManager::InitChunk(Index index) {
  Chunk* chunk = GetChunkComponent(index);
  if (!chunk) chunk = &CreateChunk(index);
  // SpawnChunkFromServer sets these flags for a chunk loaded from afar. Now that it is in range,
  // it gets a mesh and no longer times out.
  if (chunk->DisableMesh || chunk->EnableTimeout) {
    chunk->DisableMesh = chunk->EnableTimeout = false;
    chunk->Fresh = true;
  }
  // A chunk that was changed from afar has a mesh already, but maybe not all neighbours.
  for (Direction face : Faces)
    if (!chunk->Neighbor(face)) CreateChunk(index.GetAdjacentIndex(face));
  if (!chunk->Fresh) return false;
  AddChunkToUpdateQueue(*chunk);
  return true;
}

Chunk& ChunkManager::SpawnChunkFromServer(Index index) {
  if (Chunk* loaded = GetChunkComponent(index)) return *loaded;
  Chunk& chunk = Engine::ChunkManagerInstance->CreateChunk(index);
  chunk.EnableTimeout = chunk.DisableMesh = true;
  return chunk;
}

void ChunkManager::RemoveAllChunks() {
  Initialized = false;
  StopRoutines();
  while (!Chunks.empty()) {
    Chunk& chunk = *Chunks.begin()->second;
    // This erases the entry, which is what ends the loop. It relies on the entry's key being equal
    // to ChunkIndex.
    UnregisterChunk(chunk);
    engine::Destroy(&chunk.Owner());
  }
}

void ChunkManager::AddChunkToUpdateQueue(Chunk& chunk) {
  if (std::find(updateQueue.begin(), updateQueue.end(), &chunk) == updateQueue.end())
    updateQueue.push_back(chunk);
}

bool ChunkManager::ProcessChunkQueue() {
  if (updateQueue.empty()) return false;
  engine::Ref<Chunk> chunk = updateQueue.front();
  updateQueue.erase(updateQueue.begin());
  if (chunk) {
    // Cleared even if no mesh is built, so that InitChunk doesn't queue an empty chunk again for
    // each ring.
    chunk->Fresh = false;
    if (!chunk->Empty && !chunk->DisableMesh) chunk->RebuildMesh();
  }
  return true;
}

engine::Routine ChunkManager::ProcessChunkQueueLoop() {
  // Takes one queued chunk in each frame, and ends when a load starts, since that empties the
  // queue itself.
  do co_await engine::EndOfFrame();
  while (!loading_.Running() && ProcessChunkQueue());
}

// Every frame

void ChunkManager::OnCreated() {
  Initialized = false;
  // The queues are static, so they may still hold entries from an earlier manager.
  updateQueue.clear();
  toSpawn.clear();
}

void ChunkManager::OnFrame() {
  if (engine::Input::Pressed(engine::Key::Y)) ShowEmptyChunks();
  if (engine::Input::Pressed(engine::Key::U) && Engine::MeshCreator)
    Engine::MeshCreator->LogSizes();
  if (!Initialized) return;
  // A waiting request is newer than the paused center and goes first; StartSpawnChunks then sets
  // pausedCenter_ anew.
  if (pausedCenter_ && !lastRequest_ && engine::Clock::Scale() != 0)
    TrySpawnChunks(*std::exchange(pausedCenter_, {}));
  if (lastRequest_ && !loading_.Running()) StartSpawnChunks(*lastRequest_);
  if (!updateQueue.empty() && !loading_.Running() && !meshing_.Running())
    meshing_ = StartRoutine(ProcessChunkQueueLoop());
  if (water.Running()) water.Run(Engine::usefulIDs.waterBlockID, WaterCellsInAFrame);
  // Chunks registered during TryUpdate land in the emptied toSpawn and wait for the next frame,
  // without disturbing this loop.
  for (const auto& chunk : std::exchange(toSpawn, {}))
    if (chunk) chunk->TryUpdate();
  SavesThisFrame = 0;
}

void ChunkManager::OnLateFrame() {
  // Chunks are collected first, because an update may remove some from the table that is being
  // walked. The static vector keeps its memory between frames.
  static std::vector<engine::Ref<Chunk>> due;
  for (const auto& [index, chunk] : Chunks)
    if (chunk->FlaggedToUpdate || chunk->FlaggedToRemove || chunk->EnableTimeout)
      due.push_back(*chunk);
  for (const auto& chunk : due)
    if (chunk) chunk->TryLateFrameUpdate();
  due.clear();
}

void ChunkManager::StartWater(Chunk& chunk, Index cell) {
  water.Start(chunk, cell);
  water.Run(Engine::usefulIDs.waterBlockID, WaterCellsInAFrame);
}

void ChunkManager::ShowEmptyChunks() {
  auto empty = std::ranges::count_if(Chunks, [](const auto& entry) { return entry.second->Empty; });
  engine::Log::Warning("Chunks empty: ", empty, " / ", Chunks.size(), " ( ", std::fixed,
                       std::setprecision(2),
                       100.0 * empty / std::max<std::size_t>(Chunks.size(), 1), "% )");
}

// Materials and textures

/// Logs an error if the block's material index is out of range. The mesher then uses the nearest
/// valid index.
static void CheckMaterialIndex(const Voxel& block, int materials) {
  if (block.VSubmeshIndex < 0)
    engine::Log::Error("Dunmarl: Voxel ", block.index,
                       " has a material index lower than 0! Material index must be 0 or greater.");
  else if (block.VSubmeshIndex >= std::max(materials, 1))
    engine::Log::Error("Dunmarl: Voxel ", block.index, " has the material index ",
                       block.VSubmeshIndex, ", but chunks have only ", materials,
                       " materials. Lower the index, or add materials.");
}

void ChunkManager::InitMaterials(const std::vector<engine::Ref<Voxel>>& voxels) {
  auto* renderer = ChunkObject ? ChunkObject->Get<engine::Renderer>() : nullptr;
  if (!renderer) return;
  auto& materials = renderer->materials;
  materials.clear();
  for (Voxel* block : voxels)
    block->RegisterMaterials([&](const std::shared_ptr<engine::Material>& material) {
      // Blocks that share a material get the same index: materials A, B, A give 0, 1, 0.
      auto found = std::ranges::find(materials, material);
      if (found == materials.end()) found = materials.insert(found, material);
      return int(found - materials.begin());
    });
  for (const Voxel* block : voxels) CheckMaterialIndex(*block, int(materials.size()));
  SetTileset(tileset);
  DrawMaterialsOnce(materials);
}

void ChunkManager::DrawMaterialsOnce(
    const std::vector<std::shared_ptr<engine::Material>>& materials) {
  if (!engine::Window::IsOpen()) return;
  engine::Object& eye = engine::CreateObject("Eye");
  auto& camera = eye.Add<engine::Camera>();
  camera.target = engine::Target::Create(16, 16);
  camera.layers = engine::Layer::Mask(engine::Layer::Nothing);
  auto& model = engine::CreateObject("Tiles", &eye).Add<engine::Model>();
  model.Owner().SetLayer(engine::Layer::Nothing);
  model.Owner().SetPosition({0, 0, 2});
  model.materials = materials;
  model.mesh = std::make_shared<engine::Mesh>();
  model.mesh->triangles.resize(materials.size());
  for (int list = 0; list < int(materials.size()); ++list)
    model.mesh->AddQuad({-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {-1, -1, 0}, {0, 0}, {1, 1}, {}, list);
  model.mesh->Changed();
  camera.DrawNow();
  engine::DestroyNow(&eye);
}

void ChunkManager::SetTileset(std::shared_ptr<engine::Texture> texture) {
  // Kept even without a renderer, so that InitMaterials can apply it later.
  tileset = std::move(texture);
  auto* renderer = ChunkObject ? ChunkObject->Get<engine::Renderer>() : nullptr;
  if (!renderer) return;
  for (const auto& material : renderer->materials)
    if (material->name.find("Sheet") != std::string::npos) material->texture = tileset;
}

float ChunkManager::sizeOfBlock() const {
  return tileset ? Engine::TextureUnit * float(tileset->Width()) : 0;
}

void ChunkLoader::OnFrame() {
  if (!Engine::Initialized || !ChunkManager::Initialized) return;
  Index now = Engine::PositionToChunkIndex(Owner().Position());
  // lastPos_ is empty at first, so the first frame with streaming on makes a request. While
  // streaming is off, lastPos_ doesn't change.
  if (now != lastPos_) ChunkManager::SpawnChunks(now);
  lastPos_ = now;
}

}  // namespace Dunmarl
