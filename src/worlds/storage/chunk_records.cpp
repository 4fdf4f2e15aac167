/*
 * Moves persistent objects between two states of a module: spawned, tracked in alive_, and
 * waiting, kept as records in freezed_. STManager passes chunk events to its modules. An unloading
 * chunk turns objects into records through Leave, Save and Freeze; a loading one turns records
 * back into objects through SpawnLater, Return and Spawn. Saving joins both groups into one list,
 * so an object must not be in both at once. OnCreated ties freezed_ to a key made from the
 * module's name, which has to happen before the records are used.
 */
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
// The defaults serve Spawn when a record's transform can't be read: the object then appears at the
// origin, unturned and at scale 1.
struct TransformData {
  engine::vec3 position{0};
  engine::quat rotation = engine::NoTurn;
  engine::vec3 scale{1};
  DESCRIBE(TransformData, void, position, rotation, scale)
};

// A missing index counts as 0, so a record with nothing but indexX = 3 belongs to chunk (3, 0, 0).
Index ChunkOf(const STModule::Record::SerializableSettings& record) {
  auto read = [&](const char* key) {
    auto entry = record.ints.find(key);
    return entry == record.ints.end() ? 0 : entry->second;
  };
  return {read(STModule::INDEX_X), read(STModule::INDEX_Y), read(STModule::INDEX_Z)};
}

/// Whether the space overlaps solid blocks. Its chunks are generated if necessary.
bool IsInGround(const engine::Bounds& space) {
  // Blocks are centred on whole coordinates, so 2.4 lies in cell 2, 2.6 in cell 3 and -0.6 in cell
  // -1.
  const auto cellOf = [](engine::vec3 position) { return Index(glm::round(position)); };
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

/// Moves an object up to the first free space above it if its middle is inside solid blocks. That
/// happens if the player leaves the world unsaved after parking a vehicle in a new cave: the cave
/// is undone, but the vehicle stays.
void LiftOutOfGround(engine::Object& object) {
  constexpr float MaxHeight = 200;  // the world y at which the search ends
  const auto* shape = object.GetInChildren<engine::Collider>();
  const engine::Bounds before = shape ? shape->WorldBounds() : engine::Bounds();
  // Only the cell at the middle decides whether to lift, so an object that merely touches the
  // ground with its edges stays put. Bounds without a size are left alone.
  if (before.size == engine::vec3(0) || !IsInGround({before.center})) return;
  // Now the whole space must be free. If it spans y 9 to 11 and the ground is solid up to cell 12,
  // it rises by 4, to span 13 to 15. If nothing is free below MaxHeight, the object ends up at
  // about that height.
  engine::Bounds space = before;
  while (space.center.y < MaxHeight && IsInGround(space)) ++space.center.y;
  // The shift is applied, not the centre itself, because an object's position needn't be the
  // middle of its collider.
  object.SetPosition(object.Position() + space.center - before.center);
}
}  // namespace

// The members of STController

Index STController::chunkIndex() const { return Engine::PositionToChunkIndex(Owner().Position()); }

// With an empty name the object stays untracked until other code registers it. An unknown name is
// just logged: the object remains in the world but isn't stored.
void STController::OnCreated() {
  if (module.empty()) return;
  if (STModule* home = Manager::Get<STManager>().Module(module)) return home->Register(*this);
  engine::Log::Error("There is no module \"", module, "\" to remember ", prefabName);
}

void STController::Leave(Leaving how) {
  // The object's record and the inventory are stored together, so that a crash between the two
  // can't lose or double the object.
  engine::Store::Transaction([&] {
    // This comes before Save, so what a component changes in OnLeave still gets into the record.
    for (auto* component : Owner().GetAllInChildren<Remembered>(engine::Search::All))
      component->OnLeave(how);
    // The record must be made while the object exists, since Save reads its transform and
    // components.
    if (how == Leaving::Unloaded && home_) home_->Freeze(home_->Save(*this));
    engine::Destroy(&Owner());
    // This save follows Destroy so that AllRecords no longer counts the object. An unloaded object
    // needs none: its record waits in freezed_ for the next SaveAll.
    if (how != Leaving::Unloaded && home_) home_->SaveNow();
  });
}

// The members of STModule

void STModule::OnCreated() { freezed_ = WorldRecord<Records>(PrefsKey()); }

// The parent is created on first use, and anew after DeleteAll has destroyed it.
engine::Object& STModule::transformsParent() {
  if (!moduleSpawnedParent_) {
    moduleSpawnedParent_ = engine::CreateObject(Owner().Name());
    if (Engine* world = Engine::EngineInstance)
      moduleSpawnedParent_->MoveToScene(world->Owner().GetScene());
  }
  return *moduleSpawnedParent_;
}

void STModule::Register(STController& controller) {
  if (std::ranges::find(alive_, &controller, &engine::Ref<STController>::Get) != alive_.end())
    return engine::Log::Error("Allready in module");
  // Objects that were destroyed directly leave null references behind; they are dropped here so
  // that the list doesn't keep growing.
  std::erase(alive_, nullptr);
  alive_.push_back(controller);
  controller.home_ = *this;
  if (controller.Owner().Parent() != &transformsParent())
    controller.Owner().SetParent(&transformsParent());
}

void STModule::SaveNow() {
  SaveAll();
  WorldPlayerPrefs::get().Save();
}

void STModule::ChunkSpawned(const Chunk& chunk) {
  const Index index = chunk.ChunkIndex;
  // The records stay in freezed_ during the routine's wait, so a save in that second still
  // includes them.
  if (std::ranges::any_of(*freezed_, [&](const auto& record) { return ChunkOf(record) == index; }))
    StartRoutine(SpawnLater(index));
}

engine::Routine STModule::SpawnLater(Index chunk) {
  // A second after a chunk was loaded, its ground has the collider on which the objects rest.
  co_await engine::Seconds(1);
  // The chunk may have unloaded again during the wait; its records then wait for the next load. If
  // two routines run for one chunk, the later one finds no records left.
  if (!ChunkManager::GetChunkComponent(chunk)) co_return;
  for (engine::Object* object :
       Return([&](const auto& record) { return ChunkOf(record) == chunk; }))
    LiftOutOfGround(*object);
}

std::vector<engine::Object*> STModule::Return(const Question& isDue) {
  Records due;
  // Due records leave freezed_ before anything spawns, so that no object counts as both waiting
  // and spawned. With 5 records of which 2 are due, 3 stay; if one of the 2 fails to spawn, its
  // record returns and makes 4.
  for (auto& record : std::exchange(*freezed_, {}))
    (isDue(record) ? due : *freezed_).push_back(std::move(record));
  std::vector<engine::Object*> objects;
  for (auto& record : due) {
    engine::Object* object = nullptr;
    engine::Guarded([&] { object = Spawn(Record::FromSerializableSettings(record)); },
                    "A stored object can't be spawned");
    if (object)
      objects.push_back(object);
    else
      freezed_->push_back(std::move(record));
  }
  return objects;
}

void STModule::ChunkDespawned(const Chunk& chunk) {
  // One component that stays, even on a child, keeps the whole object. It is asked again at later
  // unloads for as long as the object's chunk isn't loaded.
  auto stays = [](const STController& controller) {
    return std::ranges::any_of(controller.Owner().GetAllInChildren<Remembered>(engine::Search::All),
                               &Remembered::Stays);
  };
  // The loop runs over a copy, so it stays valid if code called by Leave changes alive_.
  for (const auto& controller : std::vector(alive_))
    // An object that moved into a chunk that isn't loaded is unloaded, too.
    if (controller &&
        (controller->chunkIndex() == chunk.ChunkIndex ||
         !ChunkManager::GetChunkComponent(controller->chunkIndex())) &&
        !stays(*controller))
      controller->Leave(Leaving::Unloaded);
}

void STModule::DeleteAll() {
  // A pending SpawnLater would otherwise put objects into the world after it was emptied. The
  // components get no OnLeave here.
  StopRoutines();
  alive_.clear();
  engine::Destroy(moduleSpawnedParent_);
}

std::vector<STModule::Record::SerializableSettings> STModule::AllRecords() const {
  Records all = *freezed_;
  for (const auto& controller : alive_)
    if (controller) all.push_back(Save(*controller).ToSerializableSettings());
  return all;
}

// A separate WorldRecord takes the joined list. Assigning it to freezed_ would make spawned
// objects wait as well, and they would spawn twice.
void STModule::SaveAll() { WorldRecord<Records>(PrefsKey()).Save(AllRecords()); }

void STModule::ForgetEverywhere(const std::string& text) {
  auto forgetIn = [&](Records& records) {
    std::size_t found = 0;
    for (auto& record : records) found += record.strings.erase(text);
    return found > 0;
  };
  // The waiting records are cleaned before SaveAll, which would otherwise write the string back.
  forgetIn(*freezed_);
  SaveAll();
  WorldPlayerPrefs::ChangeStored([&](Record& world) {
    auto records = JSONHelper::Deserialize<Records>(world.GetString(PrefsKey(), ""));
    // False means that nothing was changed: the world has no readable records of this module, or
    // none with the string.
    if (!records || !forgetIn(*records)) return false;
    world.SetString(PrefsKey(), JSONHelper::ToJSON(*records));
    return true;
  });
}

STModule::Record STModule::MakeRecord(const std::string& prefabName, engine::vec3 position,
                                      engine::quat rotation, engine::vec3 scale) {
  // The chunk follows from the position at the time of saving, so an object that has moved returns
  // with the chunk it moved to.
  const Index chunk = Engine::PositionToChunkIndex(position);
  Record record;
  record.SetString(NAME, prefabName);
  record.SetString(TRANSFORM, JSONHelper::ToJSON(TransformData{position, rotation, scale}));
  record.SetInt(INDEX_X, chunk.x);
  record.SetInt(INDEX_Y, chunk.y);
  record.SetInt(INDEX_Z, chunk.z);
  return record;
}

STModule::Record STModule::Save(const STController& controller) const {
  const engine::Object& object = controller.Owner();
  Record record =
      MakeRecord(controller.prefabName, object.Position(), object.Rotation(), object.Scale());
  // The components share one record, so their keys must differ from each other's and from those
  // set by MakeRecord.
  for (const auto* component : object.GetAllInChildren<Remembered>(engine::Search::All))
    component->Remember(record);
  return record;
}

engine::Object* STModule::Spawn(const Record& record) {
  auto original = engine::Load<engine::Template>(record.GetString(NAME, ""));
  if (!original) return nullptr;
  const auto transform = JSONHelper::Deserialize<TransformData>(record.GetString(TRANSFORM, ""))
                             .value_or(TransformData());
  engine::Object& object = engine::Instantiate(original->Prototype(), transform.position,
                                               transform.rotation, &transformsParent());
  object.SetLocalScale(transform.scale);
  auto& controller = object.GetOrAdd<STController>();
  controller.prefabName = record.GetString(NAME, "");
  // A controller that names a module may already have joined it in OnCreated; registering it again
  // would log an error.
  if (!controller.home_) Register(controller);
  for (auto* component : object.GetAllInChildren<Remembered>(engine::Search::All))
    component->Recall(record);
  return &object;
}

STModule::Record STColorModule::Save(const STController& controller) const {
  Record record = STModule::Save(controller);
  if (auto* look = controller.Owner().GetInChildren<engine::Renderer>();
      look && !look->materials.empty())
    record.SetString(COLOR, JSONHelper::ToJSON(look->materials[0]->color));
  return record;
}

engine::Object* STColorModule::Spawn(const Record& record) {
  engine::Object* object = STModule::Spawn(record);
  auto* look = object ? object->GetInChildren<engine::Renderer>() : nullptr;
  // Without a readable colour in the record, the object keeps the one from its template.
  if (auto color = JSONHelper::Deserialize<engine::Color>(record.GetString(COLOR, ""));
      look && color)
    look->OwnMaterial().color = *color;
  return object;
}

// The members of STManager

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

bool STManager::IsAnythingAwayNear(Index chunk) const {
  auto isNear = [&](const auto& record) {
    const Index offset = ChunkOf(record) - chunk;
    // The largest offset on any axis counts, so diagonal neighbours are near. For chunk (4, 0, 2),
    // a record in (5, 1, 1) is near and one in (6, 0, 2) isn't.
    return std::max({std::abs(offset.x), std::abs(offset.y), std::abs(offset.z)}) <= 1;
  };
  return std::ranges::any_of(modules(), [&](auto* module) { return module->IsAway(isNear); });
}

void STManager::OnGameSavedFrequent() {
  for (STModule* module : modules()) module->SaveAll();
}
void STManager::OnGameplayRestarted() {
  for (STModule* module : modules()) module->DeleteAll();
}
