#include "worlds/storage/chunk_records.h"

#include <algorithm>

#include "common/core/json.h"
#include "engine/bodies/colliders.h"
#include "engine/graphics/renderer.h"
#include "engine/store/store.h"
#include "voxel/core/engine.h"
#include "voxel/core/standing.h"

REGISTER_COMPONENT(STController)
REGISTER_COMPONENT(STModule)
REGISTER_COMPONENT(STColorModule)
REGISTER_COMPONENT(STManager)

using Common::Managers::Manager;
namespace JSONHelper = Common::Utils::JSONHelper;
using Dunmarl::Chunk, Dunmarl::ChunkManager, Dunmarl::Engine, Dunmarl::Index;

namespace {
struct TransformData {
  engine::vec3 position{0};
  engine::quat rotation = engine::NoTurn;
  engine::vec3 scale{1};
  DESCRIBE(TransformData, void, position, rotation, scale)
};

Index ChunkOf(const STModule::Record::SerializableSettings& record) {
  auto read = [&](const char* key) {
    auto entry = record.ints.find(key);
    return entry == record.ints.end() ? 0 : entry->second;
  };
  return {read(STModule::INDEX_X), read(STModule::INDEX_Y), read(STModule::INDEX_Z)};
}

/// Whether the space overlaps solid blocks. Its chunks are generated if necessary.
bool IsInGround(const engine::Bounds& space) {
  const auto cellOf = [](engine::vec3 place) { return Index(glm::round(place)); };
  const Index low = cellOf(space.Min()), high = cellOf(space.Max());
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) {
        const engine::vec3 cell(x, y, z);
        ChunkManager::SpawnChunkFromServer(Engine::PositionToChunkIndex(cell));
        if (Dunmarl::Standing::IsSolid(cell)) return true;
      }
  return false;
}

/// Lifts an object to the first space above where it has room, if its middle is inside solid
/// blocks: the land may have gone back to an earlier save, and fill the cave that it stood in.
void LiftOutOfGround(engine::Object& object) {
  constexpr float Highest = 200;
  const auto* shape = object.GetInChildren<engine::Collider>();
  const engine::Bounds before = shape ? shape->WorldBounds() : engine::Bounds();
  if (before.size == engine::vec3(0) || !IsInGround({before.center})) return;
  engine::Bounds space = before;
  while (space.center.y < Highest && IsInGround(space)) ++space.center.y;
  object.SetPosition(object.Position() + space.center - before.center);
}
}  // namespace

// Things

Index STController::chunkIndex() const { return Engine::PositionToChunkIndex(Owner().Position()); }

void STController::OnCreated() {
  if (module.empty()) return;
  if (STModule* home = Manager::Get<STManager>().Module(module)) return home->Register(*this);
  engine::Log::Error("There is no module \"", module, "\" to remember ", prefabName);
}

void STController::Leave(Leaving how) {
  engine::Store::Transaction([&] {  // with the bag that it goes into
    for (auto* part : Owner().GetAllInChildren<Remembered>(engine::Search::All)) part->OnLeave(how);
    if (how == Leaving::Unloaded && home_) home_->Freeze(home_->Save(*this));
    engine::Destroy(&Owner());
    if (how != Leaving::Unloaded && home_) home_->SaveNow();
  });
}

// Modules

void STModule::OnCreated() { freezed_ = WorldRecord<Records>(PrefsKey()); }

engine::Object& STModule::transformsParent() {
  if (!moduleSpawnedParent_) {
    moduleSpawnedParent_ = engine::CreateObject(Owner().Name());
    if (Engine* world = Engine::EngineInstance)
      moduleSpawnedParent_->MoveToScene(world->Owner().GetScene());
  }
  return *moduleSpawnedParent_;
}

void STModule::Register(STController& thing) {
  if (std::ranges::find(alive_, &thing, &engine::Ref<STController>::Get) != alive_.end())
    return engine::Log::Error("Allready in module");
  std::erase(alive_, nullptr);
  alive_.push_back(thing);
  thing.home_ = *this;
  if (thing.Owner().Parent() != &transformsParent()) thing.Owner().SetParent(&transformsParent());
}

void STModule::SaveNow() {
  SaveAll();
  WorldPlayerPrefs::get().Save();
}

void STModule::ChunkSpawned(const Chunk& chunk) {
  const Index index = chunk.ChunkIndex;
  if (std::ranges::any_of(*freezed_, [&](const auto& one) { return ChunkOf(one) == index; }))
    StartRoutine(SpawnLater(index));
}

engine::Routine STModule::SpawnLater(Index chunk) {
  co_await engine::Seconds(1);  // by then the ground is solid
  if (!ChunkManager::GetChunkComponent(chunk)) co_return;
  for (engine::Object* thing : Return([&](const auto& record) { return ChunkOf(record) == chunk; }))
    LiftOutOfGround(*thing);
}

std::vector<engine::Object*> STModule::Return(const Question& isDue) {
  Records due;
  for (auto& record : std::exchange(*freezed_, {}))
    (isDue(record) ? due : *freezed_).push_back(std::move(record));
  std::vector<engine::Object*> things;
  for (auto& record : due) {
    engine::Object* thing = nullptr;
    engine::Guarded([&] { thing = Spawn(Record::FromSerializableSettings(record)); },
                    "A thing of the world can't come back");
    if (thing)
      things.push_back(thing);
    else
      freezed_->push_back(std::move(record));
  }
  return things;
}

void STModule::ChunkDespawned(const Chunk& chunk) {
  auto stays = [](const STController& thing) {
    return std::ranges::any_of(thing.Owner().GetAllInChildren<Remembered>(engine::Search::All),
                               &Remembered::Stays);
  };
  for (const auto& thing : std::vector(alive_))
    // One that left the loaded land by itself waits there.
    if (thing &&
        (thing->chunkIndex() == chunk.ChunkIndex ||
         !ChunkManager::GetChunkComponent(thing->chunkIndex())) &&
        !stays(*thing))
      thing->Leave(Leaving::Unloaded);
}

void STModule::DeleteAll() {
  StopRoutines();
  alive_.clear();
  engine::Destroy(moduleSpawnedParent_);
}

std::vector<STModule::Record::SerializableSettings> STModule::AllRecords() const {
  Records all = *freezed_;
  for (const auto& thing : alive_)
    if (thing) all.push_back(Save(*thing).ToSerializableSettings());
  return all;
}

void STModule::SaveAll() { WorldRecord<Records>(PrefsKey()).Save(AllRecords()); }

void STModule::ForgetEverywhere(const std::string& text) {
  auto forgetIn = [&](Records& records) {
    std::size_t found = 0;
    for (auto& record : records) found += record.strings.erase(text);
    return found > 0;
  };
  forgetIn(*freezed_);
  SaveAll();
  WorldPlayerPrefs::ChangeStored([&](Record& world) {
    auto records = JSONHelper::Deserialize<Records>(world.GetString(PrefsKey(), ""));
    if (!records || !forgetIn(*records)) return false;
    world.SetString(PrefsKey(), JSONHelper::ToJSON(*records));
    return true;
  });
}

STModule::Record STModule::MakeRecord(const std::string& prefabName, engine::vec3 position,
                                      engine::quat rotation, engine::vec3 scale) {
  const Index chunk = Engine::PositionToChunkIndex(position);
  Record record;
  record.SetString(NAME, prefabName);
  record.SetString(TRANSFORM, JSONHelper::ToJSON(TransformData{position, rotation, scale}));
  record.SetInt(INDEX_X, chunk.x);
  record.SetInt(INDEX_Y, chunk.y);
  record.SetInt(INDEX_Z, chunk.z);
  return record;
}

STModule::Record STModule::Save(const STController& thing) const {
  const engine::Object& object = thing.Owner();
  Record record =
      MakeRecord(thing.prefabName, object.Position(), object.Rotation(), object.Scale());
  for (const auto* part : object.GetAllInChildren<Remembered>(engine::Search::All))
    part->Remember(record);
  return record;
}

engine::Object* STModule::Spawn(const Record& record) {
  auto original = engine::Load<engine::Template>(record.GetString(NAME, ""));
  if (!original) return nullptr;
  const auto place = JSONHelper::Deserialize<TransformData>(record.GetString(TRANSFORM, ""))
                         .value_or(TransformData());
  engine::Object& object = engine::Instantiate(original->Prototype(), place.position,
                                               place.rotation, &transformsParent());
  object.SetLocalScale(place.scale);
  auto& thing = object.GetOrAdd<STController>();
  thing.prefabName = record.GetString(NAME, "");
  if (!thing.home_) Register(thing);
  for (auto* part : object.GetAllInChildren<Remembered>(engine::Search::All)) part->Recall(record);
  return &object;
}

STModule::Record STColorModule::Save(const STController& thing) const {
  Record record = STModule::Save(thing);
  if (auto* look = thing.Owner().GetInChildren<engine::Renderer>();
      look && !look->materials.empty())
    record.SetString(COLOR, JSONHelper::ToJSON(look->materials[0]->color));
  return record;
}

engine::Object* STColorModule::Spawn(const Record& record) {
  engine::Object* object = STModule::Spawn(record);
  auto* look = object ? object->GetInChildren<engine::Renderer>() : nullptr;
  if (auto color = JSONHelper::Deserialize<engine::Color>(record.GetString(COLOR, ""));
      look && color)
    look->OwnMaterial().color = *color;
  return object;
}

// The manager

void STManager::Init() {
  Get<Common::Managers::GameCallbacksManager>().RegisterListener(*this);
  ChunkManager::ChunkSpawned.Add(*this, [this](Chunk& chunk) {
    for (STModule* module : modules()) module->ChunkSpawned(chunk);
  });
  ChunkManager::ChunkDespawned.Add(*this, [this](Chunk& chunk) {
    for (STModule* module : modules()) module->ChunkDespawned(chunk);
  });
}

STModule* STManager::Module(std::string_view name) const {
  for (STModule* module : modules())
    if (module->Owner().Name() == name) return module;
  return nullptr;
}

void STManager::OnGameSavedFrequent() {
  for (STModule* module : modules()) module->SaveAll();
}
void STManager::OnGameplayRestarted() {
  for (STModule* module : modules()) module->DeleteAll();
}
