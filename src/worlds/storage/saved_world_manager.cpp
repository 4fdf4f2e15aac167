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
#include "worlds/vfs/directory_webgl.h"
#include "worlds/vfs/file_webgl.h"

using namespace Harrowfs;
using Common::Managers::GameCallbacksManager;
using Common::Managers::StatsManager;
using Common::Managers::TranslationsManager;
using Common::Utils::Misc::GetTimeStamp;
using WorldList = std::vector<WorldDataPtr>;
namespace Store = engine::Store;

REGISTER_COMPONENT(SavedWorldManager)

// The list

namespace {
WorldDataPtr MakeWorld(std::string id, std::string name) {
  auto world = std::make_shared<WorldData>();
  world->uniqueId = std::move(id);
  world->name = std::move(name);
  return world;
}

/// The world of a game from before there was a list. None if there was no such game.
WorldList MigrateLegacyWorld() {
  const std::string oldFolder = PersistentDataPath + "/Worlds/TestWorld";
  if (!DirectoryWebGL::Exists(oldFolder)) return {};
  auto world = MakeWorld(SavedWorldManager::BASE_WORLD_ID, "The World");
  world->lastUsed = world->selected = true;
  world->timestamp = GetTimeStamp();
  for (const auto& file : DirectoryWebGL::GetFiles(oldFolder))
    FilesLoader::AddFile(world->GetPath(), file.substr(file.rfind('/') + 1),
                         FileWebGL::ReadAllBytes(file));
  DirectoryWebGL::Delete(oldFolder, true);
  return {world};
}

/// Worlds that were stored, though the list lost them.
WorldList UnlistedWorlds(const WorldList& listed) {
  const std::string folder = PersistentDataPath + "/Worlds/", seed = "/seed.txt";
  WorldList found;
  for (const auto& key : Store::Keys(folder)) {
    if (!key.ends_with(seed)) continue;
    auto id = key.substr(folder.size(), key.size() - folder.size() - seed.size());
    if (std::ranges::find(listed, id, &WorldData::uniqueId) != listed.end()) continue;
    std::string name = TranslationsManager::GetText("worlds.newname", "My World");
    if (SavedWorldManager::GetWorldCounterFromId(id)) {  // the player made it
      name = id;
      for (int i = 0; i < 3; ++i) name.resize(name.rfind('_'));
    }
    found.push_back(MakeWorld(id, name));
  }
  return found;
}

/// What a world says of itself, in the file "world" of its folder:
///
///   {"name": "Winter valley", "landscape": "snow"}
void ReadAbout(WorldData& world) {
  using namespace Common::Utils;
  if (auto about = engine::LoadText(world.GetResourcesPath() + "/world"))
    engine::Guarded([&] { JSONReader::Read(JSONHelper::Parse(*about), world); },
                    "What a world says of itself can't be read");
}

/// Those that come with the game: one, or several that are numbered.
WorldList DefaultWorlds(int count, const std::vector<engine::vec3>& startingPositions) {
  using Common::Managers::ConnectionInfoManager, Common::Managers::Manager;
  WorldList worlds{MakeWorld(SavedWorldManager::BASE_WORLD_ID,
                             TranslationsManager::GetText("worlds.newname", "My World"))};
  worlds[0]->startingWorld = true;
  if (count > 1) worlds.clear();
  for (int i = 0; count > 1 && i < count; ++i) {
    std::string number = std::to_string(i);
    auto world =
        MakeWorld(SavedWorldManager::BASE_WORLD_ID + number, "Pregenerated World" + number);
    world->resourcesSubfolderPath = "/world." + number;
    if (i < int(startingPositions.size())) world->startPosition = startingPositions[i];
    worlds.push_back(world);
  }
  for (const auto& world : worlds) {
    world->resources = world->lastUsed = world->selected = true;
    world->resourcesPath = Manager::Get<ConnectionInfoManager>().gameName;
    world->timestamp = GetTimeStamp();
    ReadAbout(*world);
  }
  return worlds;
}
}  // namespace

void SavedWorldManager::Init() {
  worlds();
  if (Store::LastRepair().needed) {
    std::ranges::copy(UnlistedWorlds(worlds()), std::back_inserter(list_->data));
    SaveToPrefs();
    StartRoutine(Notices::TellOfRepair());
  }
  Get<GameCallbacksManager>().RegisterListener(*this);
}

void SavedWorldManager::SaveWorldSettings() { WorldPlayerPrefs::get().Save(); }
void SavedWorldManager::KeepChanges() { WorldPlayerPrefs::get().KeepChanges(); }

void SavedWorldManager::OnQuit() {
  engine::Guarded([this] { TakePicture(); }, "No picture of the world");
  InnerStream::ReleaseAllStream();
}

const WorldList& SavedWorldManager::worlds() {
  WorldList& worlds = list_->data;
  if (worlds.empty()) {
    Store::Together([&] {
      worlds = MigrateLegacyWorld();
      if (worlds.empty()) worlds = UnlistedWorlds({});
      if (!worlds.empty()) SaveToPrefs();
    });
  }
  if (worlds.empty()) {
    worlds = DefaultWorlds(worldCount, StartingPositions);
    for (const auto& world : worlds) PlayerWorlds::OnWorldBought(world->uniqueId);
  }
  return worlds;
}

WorldList SavedWorldManager::GetAllWorlds() {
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
  int counter = Store::GetInt(prefsSlotsCounterKey) + 1;
  Store::Set(prefsSlotsCounterKey, counter);
  return engine::Join(userName, "_", counter, "_", Common::Utils::PlayerId::GetId(), "_",
                      GetTimeStamp());
}

int SavedWorldManager::GetWorldCounterFromId(const std::string& id) {
  auto pieces = Split(id, '_');
  if (pieces.size() < 4) return 0;
  return ToInt(pieces[pieces.size() - 3], std::numeric_limits<int>::max());
}

std::string SavedWorldManager::AddNewUserWorld(const std::string& name,
                                               const std::string& landscape) {
  using Dunmarl::Landscape;
  worlds();  // or the new one would be the only one
  auto world = MakeWorld(CreateNewWorldIndentifier(name), name);
  world->timestamp = std::numeric_limits<std::int32_t>::max();  // first in the list until chosen
  const int seed = Dunmarl::Engine::NewSeed();
  world->landscape = landscape.empty() ? Landscape::Draw(seed) : landscape;
  list_->data.push_back(world);
  SaveToPrefs();
  CreateFolder(world->GetPath());
  SaveSeed(world->GetPath(), seed);
  return world->uniqueId;
}

void SavedWorldManager::AddWorld(WorldDataPtr world) {
  worlds();  // or it would be the only one
  list_->data.push_back(std::move(world));
  SaveToPrefs();
}

int SavedWorldManager::GetNumberOfUsedSlots() {
  return int(std::ranges::count_if(
      worlds(), [](const auto& world) { return GetWorldCounterFromId(world->uniqueId) > 0; }));
}

std::string SavedWorldManager::GetNameOfNewWorld() {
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
  if (world == GetLoadedWorld()) RemoveCurrentWorld();
  WorldDataPtr next = worlds()[currentWorldDataIndex()];
  Store::Together([&] {
    std::erase(list_->data, world);
    FilesLoader::DeleteWorld(world->GetPath(), id);
    if (FileWebGL::Exists(world->GetImagePath())) FileWebGL::Delete(world->GetImagePath());
    if (next == world) next = GetAllWorlds()[0];
    SetCurrentWorldDataIndex(GetIndexWorldById(next->uniqueId));
    Dunmarl::Engine::SetWorldName(next->name);
    SaveToPrefs();
  });
}

// The chosen world

int SavedWorldManager::currentWorldDataIndex() {
  int index = Store::GetInt(currentWorldIndexKey);
  return index >= 0 && index < int(worlds().size()) ? index : 0;
}

void SavedWorldManager::SetCurrentWorldDataIndex(int index) {
  if (index >= 0 && index < int(worlds().size())) Store::Set(currentWorldIndexKey, index);
}

WorldData& SavedWorldManager::GetCurrentWorld() { return *worlds()[currentWorldDataIndex()]; }

bool SavedWorldManager::TryToSelectWorldById(const std::string& id) {
  engine::Log::Info("Trying to select world: ", id);
  auto world = GetWorldById(id);
  if (!world || (world.get() == &GetCurrentWorld() && CanReturnToGame())) return false;
  SetCurrentWorldDataIndex(GetIndexWorldById(id));
  engine::Store::Delete("generateTestWorld");  // it was meant for the last one
  world->timestamp = GetTimeStamp();
  world->selected = true;
  Dunmarl::Engine::SetWorldName(world->name);
  SaveToPrefs();
  return true;
}

// The loaded world

WorldDataPtr SavedWorldManager::GetLoadedWorld() {
  const std::string& folder = Dunmarl::ChunkDataFiles::WorldFolder;
  auto found = std::ranges::find(worlds(), folder, &WorldData::GetPath);
  return found == worlds().end() ? nullptr : *found;
}

bool SavedWorldManager::CanReturnToGame() {
  return !restrictWorldSaving && GetLoadedWorld().get() == &GetCurrentWorld();
}

void SavedWorldManager::LoadWorldSettings() {
  CheckSavingPath();
  WorldPlayerPrefs::get().Load();
}

void SavedWorldManager::CheckSavingPath() {
  WorldData& world = GetCurrentWorld();
  if (!world.resources) return;
  const std::string source = world.GetResourcesPath();
  world.resources = false;
  Store::Together([&] {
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
  statistics.CommonWorldEntered(GetWorldCounterFromId(id));
  if (Gameplay::ModelManager::Of<WorldsSettingsModule>().IsThisGameZanthe())
    statistics.OnWorldEntered(id, SoftCurrency::get().GetSoftCurrency());
}
