/*
 * Keeps the list of worlds in one stored record and the chosen world as an index into it; the
 * loaded world is found by its folder. The methods reach the list through worlds() wherever it
 * might be empty, because that call rebuilds it from the store and the shipped worlds. SaveToPrefs
 * writes the list and also a backup of each imported or created world, from which RecoverWorld can
 * restore a lost entry. A shipped world is at first only an entry in the list: CheckSavingPath
 * copies its files when the world is first needed.
 */
#include "worlds/storage/saved_world_manager.h"

#include <algorithm>
#include <limits>

#include "common/core/conversions.h"
#include "common/core/json.h"
#include "common/scene/misc.h"
#include "common/scene/player_session.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/worlds_settings_module.h"
#include "framework/config/translations_manager.h"
#include "framework/managers/connection_info_manager.h"
#include "framework/stats/stats_manager.h"
#include "ports/soft_currency.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/terrain/landscape.h"
#include "worlds/storage/notices.h"
#include "worlds/storage/player_worlds.h"
#include "worlds/storage/world_player_prefs.h"
#include "worlds/vfs/info_webgl.h"

using namespace Harrowfs;
using Common::Managers::GameCallbacksManager;
using Common::Managers::StatsManager;
using Common::Managers::TranslationsManager;
using Common::Utils::Misc::GetTimeStamp;
using WorldList = std::vector<WorldDataPtr>;
namespace Store = engine::Store;

REGISTER_COMPONENT(SavedWorldManager)

// The list of worlds

namespace {
WorldDataPtr MakeWorld(std::string id, std::string name) {
  auto world = std::make_shared<WorldData>();
  world->uniqueId = std::move(id);
  world->name = std::move(name);
  return world;
}

/// Imports the world of an old version of the game, which had only one world and no list of worlds.
/// Returns an empty list if there is none.
WorldList MigrateLegacyWorld() {
  const DirectoryInfoWebGL oldFolder(PersistentDataPath + "/Worlds/TestWorld");
  if (!oldFolder.Exists()) return {};
  auto world = MakeWorld(SavedWorldManager::BASE_WORLD_ID, "The World");
  world->lastUsed = world->selected = true;
  world->timestamp = GetTimeStamp();
  for (const FileInfoWebGL& file : oldFolder.GetFiles())
    FilesLoader::AddFile(world->GetPath(), file.Name(), FileWebGL::ReadAllBytes(file.FullPath));
  // The folder goes only after its files are imported. Once it is gone, later rebuilds skip this
  // migration.
  oldFolder.Delete(true);
  return {world};
}

/// Returns the backup of a world's record, from which a lost list of worlds can be rebuilt.
Common::Utils::StoredRecord<WorldData> BackupOf(const std::string& id) {
  return Common::Utils::StoredRecord<WorldData>(PersistentDataPath + "/Worlds/" + id + "/record",
                                                Common::Utils::RecordForm::OneLine);
}

/// Restores the record of a stored world that is missing from the list: from its backup, from the
/// shipped worlds, or else from its id.
WorldDataPtr RecoverWorld(const std::string& id, const WorldList& shipped) {
  // The backup counts only if it holds this very id; otherwise the next source is tried.
  if (const auto backup = BackupOf(id); backup->uniqueId == id)
    return std::make_shared<WorldData>(*backup);
  // This world already has a seed in the store. Clearing `resources` keeps CheckSavingPath from
  // importing the shipped files over the player's data.
  if (auto found = std::ranges::find(shipped, id, &WorldData::uniqueId); found != shipped.end()) {
    (*found)->resources = false;
    return *found;
  }
  std::string name = TranslationsManager::GetText("worlds.newname", "My World");
  if (SavedWorldManager::GetWorldCounterFromId(id)) {  // the player created this world
    name = id;
    // Cuts off the time, the player's id and the counter, one per pass. An underscore is found
    // each time, since a counter other than 0 requires at least four pieces.
    for (int i = 0; i < 3; ++i) name.resize(name.rfind('_'));
  }
  return MakeWorld(id, name);
}

/// Finds the worlds that have a seed in the store but are missing from `listed`.
WorldList UnlistedWorlds(const WorldList& listed, const WorldList& shipped) {
  const std::string folder = PersistentDataPath + "/Worlds/", seed = "/seed.txt";
  WorldList found;
  for (const auto& key : Store::Keys(folder)) {
    if (!key.ends_with(seed)) continue;
    // What lies between the folder and "/seed.txt" is the id: "<folder>Farm_2_p7_99/seed.txt"
    // gives "Farm_2_p7_99".
    auto id = key.substr(folder.size(), key.size() - folder.size() - seed.size());
    if (std::ranges::find(listed, id, &WorldData::uniqueId) == listed.end())
      found.push_back(RecoverWorld(id, shipped));
  }
  return found;
}

/// Reads the name, the title key and other fields of a shipped world from the file "world" in its
/// folder:
///
///   {"name": "Winter valley", "titleId": "world.winter", "landscape": "snow"}
void ReadDescription(WorldData& world) {
  using namespace Common::Utils;
  if (auto description = engine::LoadText(world.GetResourcesPath() + "/world"))
    engine::Guarded([&] { JSONReader::Read(JSONHelper::Parse(*description), world); },
                    "The description of a world can't be read");
  // Must follow the reading, which can set both the title's key and the name that serves as the
  // fallback.
  world.name = TranslationsManager::GetText(world.titleId, world.name);
}
}  // namespace

WorldList SavedWorldManager::DefaultWorlds() const {
  using Common::Managers::ConnectionInfoManager;
  WorldList worlds{MakeWorld(SavedWorldManager::BASE_WORLD_ID,
                             TranslationsManager::GetText("worlds.newname", "My World"))};
  worlds[0]->startingWorld = true;
  // A single shipped world keeps the plain id. Several get their number appended to it: with a
  // worldCount of 3, the ids run from "pellmor.world10" to "pellmor.world12".
  if (worldCount > 1) worlds.clear();
  for (int i = 0; worldCount > 1 && i < worldCount; ++i) {
    std::string number = std::to_string(i);
    auto world =
        MakeWorld(SavedWorldManager::BASE_WORLD_ID + number, "Pregenerated World" + number);
    world->resourcesSubfolderPath = "/world." + number;
    // StartingPositions may be shorter than worldCount; the remaining worlds keep their default
    // start.
    if (i < int(StartingPositions.size())) world->startPosition = StartingPositions[i];
    worlds.push_back(world);
  }
  for (const auto& world : worlds) {
    world->resources = world->lastUsed = world->selected = true;
    world->resourcesPath =
        Get<ConnectionInfoManager>().gameName + (addIosSuffixToPath ? ".ios" : "");
    world->timestamp = GetTimeStamp();
    ReadDescription(*world);
  }
  return worlds;
}

void SavedWorldManager::Init() {
  worlds();
  if (Store::LastRepair().needed) {
    // A list that survived the damage may still lack worlds whose seeds are in the store. They are
    // appended, so the index of the chosen world stays valid.
    std::ranges::copy(UnlistedWorlds(worlds(), DefaultWorlds()), std::back_inserter(list_->data));
    SaveToPrefs();
    StartRoutine(Notices::ReportRepair());
  }
  Get<GameCallbacksManager>().RegisterListener(*this);
  // The first attempt to close after a failed write shows the warning and keeps the game open. The
  // next attempt closes it without another flush, unless OnFrame has seen a successful write in
  // between and reset the flag.
  engine::Loop::mayClose = [this] {
    if (wasWarnedNotSaved_ || Store::Flush()) return true;
    wasWarnedNotSaved_ = true;
    Notices::NotSaved(true);
    return false;
  };
}

void SavedWorldManager::OnFrame() {
  if (!Store::LastWriteFailed()) wasWarnedNotSaved_ = false;
}

void SavedWorldManager::SaveWorldSettings() { WorldPlayerPrefs::get().Save(); }
void SavedWorldManager::KeepChanges() { WorldPlayerPrefs::get().KeepChanges(); }

void SavedWorldManager::OnQuit() {
  // The guard lets the streams below be released even if taking the picture throws.
  engine::Guarded([this] { TakeThumbnail(); }, "No picture of the world");
  InnerStream::ReleaseAllStream();
}

const WorldList& SavedWorldManager::worlds() {
  if (list_->data.empty()) Store::Transaction([this] { RebuildList(); });
  return list_->data;
}

// The list must have entries before SetCurrentWorldDataIndex is called: that method uses worlds(),
// which would start another rebuild if the list were still empty.
void SavedWorldManager::RebuildList() {
  WorldList& list = list_->data;
  const WorldList shipped = DefaultWorlds();
  list = MigrateLegacyWorld();
  if (list.empty()) list = UnlistedWorlds({}, shipped);
  const bool foundAny = !list.empty();
  // Found before the missing shipped worlds are appended, because they carry the present time and
  // would pass for the world played last. Appending doesn't shift this index.
  const auto lastPlayed = std::ranges::max_element(list, {}, &WorldData::timestamp) - list.begin();
  for (const auto& world : shipped) {
    if (std::ranges::find(list, world->uniqueId, &WorldData::uniqueId) == list.end())
      list.push_back(world);
    PlayerWorlds::OnWorldBought(world->uniqueId);
  }
  // With shipped worlds alone, the list stays in memory for now. A later SaveToPrefs, such as the
  // one in CheckSavingPath, stores it.
  if (!foundAny) return;
  SetCurrentWorldDataIndex(static_cast<int>(lastPlayed));
  SaveToPrefs();
}

void SavedWorldManager::SaveToPrefs() const {
  list_.Save();
  // Worlds still waiting for their import need no backup, since DefaultWorlds can make them again.
  for (const auto& world : list_->data)
    if (!world->resources) BackupOf(world->uniqueId).Save(*world);
}

WorldList SavedWorldManager::GetAllWorlds() {
  // Sorts a copy, because the stored index of the chosen world refers to the order of the list
  // itself. The copy shares its worlds with the list, so the flags set below change there too.
  WorldList sorted = worlds();
  std::ranges::stable_sort(sorted, std::greater(), &WorldData::timestamp);
  for (const auto& world : sorted) world->selected = world->lastUsed = world == sorted[0];
  return sorted;
}

int SavedWorldManager::GetIndexWorldById(const std::string& id) {
  auto found = std::ranges::find(worlds(), id, &WorldData::uniqueId);
  return found == worlds().end() ? -1 : int(found - worlds().begin());
}

WorldDataPtr SavedWorldManager::GetWorldById(const std::string& id) {
  int index = GetIndexWorldById(id);
  return index < 0 ? nullptr : worlds()[index];
}

std::string SavedWorldManager::CreateNewWorldIndentifier(const std::string& userName) {
  // The counter only grows here, so deleting a world doesn't free its number for another id.
  int counter = Store::GetInt(prefsSlotsCounterKey) + 1;
  Store::Set(prefsSlotsCounterKey, counter);
  return engine::Join(userName, "_", counter, "_", Common::Utils::PlayerId::GetId(), "_",
                      GetTimeStamp());
}

int SavedWorldManager::GetWorldCounterFromId(const std::string& id) {
  auto pieces = Split(id, '_');
  if (pieces.size() < 4) return 0;
  // Counts from the end, because the name may contain underscores itself: "My_Farm_3_p7_99" has
  // five pieces, and the third from the end is 3. A piece that isn't a number gives the largest
  // int, so the world still counts as made by the player.
  return ToInt(pieces[pieces.size() - 3], std::numeric_limits<int>::max());
}

std::string SavedWorldManager::AddNewUserWorld(const std::string& name,
                                               const std::string& landscape) {
  using Dunmarl::Landscape;
  worlds();  // builds the list if it is empty, so that the new world isn't the only one
  auto world = MakeWorld(CreateNewWorldIndentifier(name), name);
  world->timestamp = std::numeric_limits<std::int32_t>::max();  // first in the list until chosen
  const int seed = Dunmarl::Engine::NewSeed();
  // Draws from the same seed that is stored below, so landscape and terrain come from one number.
  world->landscape = landscape.empty() ? Landscape::Draw(seed) : landscape;
  list_->data.push_back(world);
  SaveToPrefs();
  CreateFolder(world->GetPath());
  SaveSeed(world->GetPath(), seed);
  return world->uniqueId;
}

void SavedWorldManager::AddDownloadedWorld(WorldDataPtr world) {
  if (GetWorldById(world->uniqueId)) return;
  list_->data.push_back(std::move(world));
  SaveToPrefs();
}

int SavedWorldManager::GetNumberOfUsedSlots() {
  return int(std::ranges::count_if(
      worlds(), [](const auto& world) { return GetWorldCounterFromId(world->uniqueId) > 0; }));
}

std::string SavedWorldManager::GetNameOfNewWorld() {
  // Goes by the worlds listed now, not by the counter in the ids: a player with two worlds of his
  // own is offered "My World 3".
  return engine::Join(TranslationsManager::GetText("worlds.newname", "My World"), " ",
                      GetNumberOfUsedSlots() + 1);
}

void SavedWorldManager::RenameWorld(const std::string& id, const std::string& newName) {
  if (auto world = GetWorldById(id)) {
    world->name = newName;
    SaveToPrefs();
  }
}

void SavedWorldManager::DeleteWorld(const std::string& id) {
  auto world = GetWorldById(id);
  if (!world) return;
  // Unloading comes first, so that no chunks or records of this world remain loaded when its
  // entries are deleted.
  if (world == GetLoadedWorld()) RemoveCurrentWorld();
  // Must be read before the erasure, while the stored index still fits the list.
  WorldDataPtr next = worlds()[currentWorldDataIndex()];
  Store::Transaction([&] {
    std::erase(list_->data, world);
    FilesLoader::DeleteWorld(world->GetPath(), id);
    Store::Delete(id + ".faction");  // the army's chosen side, which outlasts "Restart"
    if (FileWebGL::Exists(world->GetImagePath())) FileWebGL::Delete(world->GetImagePath());
    // If the last world was erased, GetAllWorlds rebuilds the list first, so there is an entry to
    // take.
    if (next == world) next = GetAllWorlds()[0];
    // Looks the index up anew, because the erasure shifts later worlds: if world 1 is deleted
    // while world 3 is chosen, the chosen one is now world 2.
    SetCurrentWorldDataIndex(GetIndexWorldById(next->uniqueId));
    Dunmarl::Engine::SetWorldName(next->name);
    SaveToPrefs();
  });
}

// The chosen world

int SavedWorldManager::currentWorldDataIndex() {
  int index = Store::GetInt(currentWorldIndexKey);
  // An index that doesn't fit the list falls back to the first world, so GetCurrentWorld can use
  // the result unchecked.
  return index >= 0 && index < int(worlds().size()) ? index : 0;
}

void SavedWorldManager::SetCurrentWorldDataIndex(int index) {
  if (index >= 0 && index < int(worlds().size())) Store::Set(currentWorldIndexKey, index);
}

WorldData& SavedWorldManager::GetCurrentWorld() { return *worlds()[currentWorldDataIndex()]; }

bool SavedWorldManager::TryToSelectWorldById(const std::string& id) {
  engine::Log::Info("Trying to select world: ", id);
  auto world = GetWorldById(id);
  if (!world || CheckIfCurrentAndValid(id)) return false;
  SetCurrentWorldDataIndex(GetIndexWorldById(id));
  engine::Store::Delete("generateTestWorld");  // the flag was meant for the previous world
  // Moves the world to the front of GetAllWorlds, and replaces the far-future time that
  // AddNewUserWorld gave a new world.
  world->timestamp = GetTimeStamp();
  world->selected = true;
  Dunmarl::Engine::SetWorldName(world->name);
  SaveToPrefs();
  return true;
}

// The loaded world

WorldDataPtr SavedWorldManager::GetLoadedWorld() {
  const std::string& folder = Dunmarl::ChunkDataFiles::WorldFolder;
  // Goes by the folder that the chunk files use, so choosing another world doesn't change the
  // result.
  auto found = std::ranges::find(worlds(), folder, &WorldData::GetPath);
  return found == worlds().end() ? nullptr : *found;
}

bool SavedWorldManager::CanReturnToGame() {
  // Comparing addresses is enough, as both worlds come from the same list. Without a loaded world
  // the pointer is null and matches nothing.
  return !restrictWorldSaving && GetLoadedWorld().get() == &GetCurrentWorld();
}

bool SavedWorldManager::CheckIfCurrentAndValid(const std::string& id) {
  return CanReturnToGame() && GetCurrentWorld().uniqueId == id;
}

void SavedWorldManager::LoadWorldSettings() {
  // Must come before Load: the first visit to a shipped world puts its "worldprefs" file into the
  // store, where the settings are read from.
  CheckSavingPath();
  WorldPlayerPrefs::get().Load();
}

void SavedWorldManager::CheckSavingPath() {
  WorldData& world = GetCurrentWorld();
  if (!world.resources) return;
  const std::string source = world.GetResourcesPath();
  // Cleared before SaveToPrefs runs below, so that the list is stored with the import marked as
  // done and the world gets its first backup.
  world.resources = false;
  Store::Transaction([&] {
    // The name passed on is relative to the source: "<source>/seed.txt" becomes "seed.txt", which
    // AddFile recognises as the seed.
    for (const auto& [path, file] : engine::Resources::List(source, ".txt .json .png"))
      AddFile(world.GetPath(), path.substr(source.size() + 1), engine::Resources::ReadFile(file));
    CreateFolder(world.GetPath());
    SaveToPrefs();
  });
  Dunmarl::Engine::UpdateWorldPath();
}

void SavedWorldManager::OnPlayWorld(const std::string& id) {
  engine::Log::Info("PlayMode ", id);
  if (!Contains<StatsManager>()) return;
  auto& statistics = Get<StatsManager>();
  // Worlds that the player didn't create are reported with the number 0.
  statistics.CommonWorldEntered(GetWorldCounterFromId(id));
  if (Gameplay::ModelManager::Of<WorldsSettingsModule>().IsThisGameZanthe())
    statistics.OnWorldEntered(id, SoftCurrency::get().GetSoftCurrency());
}
