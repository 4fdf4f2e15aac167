#include "worlds/storage/save_transforms_manager.h"

#include <algorithm>

#include "ports/made_from_block.h"
#include "voxel/core/engine.h"

REGISTER_COMPONENT(SaveTransform)
REGISTER_COMPONENT(SaveTransformsManager)

using Dunmarl::Chunk, Dunmarl::ChunkManager, Dunmarl::Engine;

void SaveTransform::Despawn() {
  Common::Managers::Manager::Get<SaveTransformsManager>().RemoveTranform(*this);
}

void SaveTransformsManager::Init() {
  Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
  ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) { ChunkSpawned(chunk); });
  ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) { ChunkDespawned(chunk); });
}

// Records

void SaveTransformsManager::SaveToPrefs() {
  for (SaveTransform* thing : Things()) File(*thing);
  record_.Save();
}

void SaveTransformsManager::File(SaveTransform& thing) {
  const engine::Object& object = thing.Owner();
  const Chunk* chunk = Engine::PositionToChunk(object.Position());
  if (!chunk) return;
  auto& chunks = record_->transforms;
  auto key = std::to_string(chunk->ChunkIndex.GetHashCode()), id = std::to_string(thing.id);
  if (auto old = chunks.find(thing.chunk); old != chunks.end() && thing.chunk != key)
    old->second.erase(id);
  thing.chunk = key;
  chunks[key].insert_or_assign(id, TransformIndividualData{thing.id, thing.prefabName,
                                                           object.Position(), object.Rotation()});
}

void SaveTransformsManager::RegisterTransform(engine::Object& object) {
  auto* thing = object.Get<SaveTransform>();
  if (!thing) return;
  if (!Engine::PositionToChunk(object.Position()))
    return engine::Log::Warning("Couldn't get chunk in save transform manager");
  thing->id = ++record_->lastId;
  object.SetParent(&Owner());
  SaveToPrefs();
  WorldPlayerPrefs::get().Save();
}

void SaveTransformsManager::RemoveTranform(SaveTransform& thing) {
  engine::Destroy(&thing.Owner());
  auto filed = record_->transforms.find(thing.chunk);
  if (filed == record_->transforms.end()) return;
  filed->second.erase(std::to_string(thing.id));
  SaveToPrefs();
  WorldPlayerPrefs::get().Save();
}

// Things

std::vector<SaveTransform*> SaveTransformsManager::Things() const {
  std::vector<SaveTransform*> things;
  for (const auto* child : Owner().Children()) things.push_back(child->Get<SaveTransform>());
  return things;
}

void SaveTransformsManager::DespawnAll() {
  StopRoutines();
  for (auto* child : Owner().Children()) engine::Destroy(child);
}

void SaveTransformsManager::ChunkSpawned(const Chunk& chunk) {
  auto filed = record_->transforms.find(std::to_string(chunk.ChunkIndex.GetHashCode()));
  if (filed == record_->transforms.end()) return;
  for (const auto& [id, record] : filed->second) StartRoutine(SpawnLater(record));
}

void SaveTransformsManager::ChunkDespawned(const Chunk& chunk) {
  for (SaveTransform* thing : Things()) {
    if (Engine::PositionToChunk(thing->Owner().Position()) != &chunk) continue;
    File(*thing);
    engine::Destroy(&thing->Owner());
  }
}

engine::Routine SaveTransformsManager::SpawnLater(TransformIndividualData record) {
  co_await engine::Seconds(1);  // by then the ground is solid
  auto isThere = [&](const SaveTransform* thing) { return thing->id == record.prefabId; };
  if (!Engine::PositionToChunk(record.prefabPosition) || std::ranges::any_of(Things(), isThere))
    co_return;
  auto original = engine::Load<engine::Template>(record.prefabName);
  if (!original || !original->Get<SaveTransform>()) co_return;  // its record stays
  auto& object = engine::Instantiate(original->Prototype(), record.prefabPosition,
                                     record.prefabRotation, &Owner());
  auto& thing = *object.Get<SaveTransform>();
  thing.id = record.prefabId;
  File(thing);
  if (auto* vehicle = object.GetInChildren<Dunmarl::MadeFromBlock>())
    vehicle->InitAfterSpawnByPlayer(Dunmarl::NotLoaded);  // nobody knows the block any more
}
