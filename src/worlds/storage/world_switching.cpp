// The members of SavedWorldManager that prepare a world for play, save it, and change worlds.
#include "common/core/json.h"
#include "common/scene/misc.h"
#include "engine/core/clock.h"
#include "engine/core/scene.h"
#include "framework/config/model_manager.h"
#include "framework/config/modules/chest_settings_module.h"
#include "framework/stats/stats_manager.h"
#include "ports/player_port.h"
#include "ports/savers.h"
#include "screens/loading/loading_state.h"
#include "screens/play/play.h"
#include "screens/title/title_state.h"
#include "voxel/core/engine.h"
#include "voxel/terrain/common_terrain_data.h"
#include "worlds/storage/notices.h"
#include "worlds/storage/saved_world_manager.h"
#include "worlds/storage/world_player_prefs.h"
#include "worlds/vfs/file_webgl.h"

using Common::Managers::ChestSettingsModule;
using Common::Managers::GameCallbacksManager;
using Common::Managers::Manager;
using Common::Managers::StateMachineManager;
using Dunmarl::Engine;

namespace {

/// Applies the world's file of terrain settings, if it has one, and the configured number of
/// chests.
void SetTerrainGeneratorFile(const WorldData& world) {
  using namespace Dunmarl;
  // Worlds with another kind of generator, or none, keep their settings, the number of chests
  // included.
  auto* generator = dynamic_cast<CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  if (!generator) return;
  auto file = world.GetPath() + "/" + (world.terrainName.empty() ? "terrain" : world.terrainName);
  if (Harrowfs::FileWebGL::Exists(file))
    if (auto data = Common::Utils::JSONHelper::Deserialize<CommonTerrainData>(
            Harrowfs::FileWebGL::ReadAllText(file)))
      data->ApplyToCommonGenerator(*generator);
  // Read after the file is applied, because the configured chance replaces any positive value but
  // must not bring chests to a landscape that has 0.
  float& chests = generator->chests.placeProbability;  // 0 in landscapes without chests
  if (chests > 0 && Manager::Contains<Gameplay::ModelManager>())
    chests = Gameplay::ModelManager::Of<ChestSettingsModule>().GetChestProbablity();
}

/// Reads the world's file "start" ("x y z yaw"), unless its record has a start position.
void ReadStart(WorldData& world) {
  const std::string file = world.GetPath() + "/start";
  float start[4];
  // The position in the record wins over the file. As the result is put into the record, the file
  // is read at most once while the record keeps its position. "10 64 -3 90" gives the position
  // (10, 64, -3) and a yaw of 90; a file without four readable numbers changes nothing.
  if (world.startPosition || !Harrowfs::FileWebGL::Exists(file) ||
      !engine::ReadNumbers(Harrowfs::FileWebGL::ReadAllText(file), start, 4))
    return;
  world.startPosition = {start[0], start[1], start[2]};
  world.startRot = start[3];
}

void SetTileset(const WorldData& world) {
  if (world.tilesetName.empty()) return;
  if (auto tileset = Common::Utils::Misc::LoadPNG(world.GetPath() + "/" + world.tilesetName))
    Engine::SetTileset(tileset);
  else
    engine::Log::Warning("Tileset for given world not found!");
}

}  // namespace

// Hands the world's own look, terrain settings and spawn point to the engine. A terrain or start
// file that can't be read is reported and skipped, so the world still starts.
void SavedWorldManager::OnGameplayStarted() {
  WorldData& world = GetCurrentWorld();
  SetTileset(world);
  engine::Guarded([&] { SetTerrainGeneratorFile(world); }, "The world's landscape can't be read");
  engine::Guarded([&] { ReadStart(world); }, "The world's start position can't be read");
  // Comes after ReadStart so that the forced position replaces the one from the file or the shop.
  // The yaw stays. With three entries in StartingPositions, only the shipped worlds 0 to 2 are
  // affected.
  if (const auto number = world.ShippedNumber();
      forceStartPosition && number && *number < std::ssize(StartingPositions))
    world.startPosition = StartingPositions[*number];
  if (Engine* engine = Engine::EngineInstance) {
    // Without a position or yaw in the record, the engine keeps the value it has.
    engine->startPlayerPosition = world.startPosition.value_or(engine->startPlayerPosition);
    engine->startPlayerYRotation = world.startRot.value_or(engine->startPlayerYRotation);
  }
  if (Contains<Common::Managers::StatsManager>())
    Get<Common::Managers::StatsManager>().GetReporter<FPSStatReporter>()->additionalData =
        world.uniqueId;
}

bool SavedWorldManager::SaveWorldAndData() {
  // Set before the save, because SaveToPrefs below stores the records of the worlds.
  if (auto world = GetLoadedWorld()) world->savedAtStart = true;
  // First store the changed blocks as unsaved data, which stays if the save below fails.
  Common::Managers::BlocksSaver::get().KeepChanges();
  // The three steps share one transaction, so that the land, the other game data and the list of
  // worlds don't get out of step.
  auto save = [this] {
    Engine::SaveWorldInstant();
    Get<GameCallbacksManager>().FrequentSave();
    SaveToPrefs();
  };
  // Returns true only if the transaction succeeded and the store was flushed as well; callers
  // leave the world only then.
  return engine::Guarded([&] { engine::Store::Transaction(save); }, "The world was not saved") &&
         engine::Store::Flush();
}

void SavedWorldManager::ChangeWorld(const std::string& id, bool save) {
  Get<StateMachineManager>().PushState<States::EmptyLoadingState>(
      std::make_shared<States::LoadingStartParameter>("changing", "Changing World"));
  // The work runs as a routine that waits briefly first, which lets the loading screen appear
  // before the save blocks the game.
  StartRoutine(SaveAndGo(id, save));
}

// `id` is passed by value because the routine goes on after ChangeWorld has returned, when a
// reference could dangle.
engine::Routine SavedWorldManager::SaveAndGo(std::string id, bool save) {
  co_await engine::RealSeconds(0.05);
  const bool saved = !save || SaveWorldAndData();
  // Taken before another world is selected, while the old one can still be drawn.
  if (save && saved) TakeThumbnail();
  // After a failed save no other world is selected. Closing the loading screen then returns the
  // player to the old world, with its changes still in memory.
  if (!saved || !TryToSelectWorldById(id)) {
    Get<StateMachineManager>().PopState();
    if (!saved) Notices::NotSaved();
    co_return;
  }
  co_await engine::RealSeconds(0.05);
  ResetCurrentWorld(ShouldSaveAtSelect());
}

void SavedWorldManager::ResetCurrentWorld(bool shouldSave) {
  // The player's side is told first, while the old world still exists.
  Dunmarl::PlayerPort::get().OnWorldReset(CanReturnToGame());
  RemoveCurrentWorld();
  UnloadCraftGameplay();
  Get<StateMachineManager>().Reset();
  Get<StateMachineManager>().PushState<States::LoadLevelState>(
      shouldSave ? std::make_shared<ShouldSaveParameter>(true) : nullptr);
}

void SavedWorldManager::RestartCurrentWorld() {
  WorldData& world = GetCurrentWorld();
  // Must precede the deletion: it keeps the world's present state, which would otherwise be
  // written into the emptied folder.
  RemoveCurrentWorld();
  engine::Store::Transaction([&] {
    // The deletion below would take the seed and the origin with it, so both are read first and
    // put back afterwards.
    const auto seed = LoadSeed(world.GetPath());
    const std::string originKey = world.GetPath() + "/" + OriginKey;
    const std::string origin = engine::Store::GetText(originKey);
    FilesLoader::DeleteWorld(world.GetPath(), world.uniqueId);
    CreateFolder(world.GetPath());
    if (seed) SaveSeed(world.GetPath(), *seed);
    if (!origin.empty()) engine::Store::Set(originKey, origin);
    // A world that came with the game is read from content/ again. This changes what GetPath
    // returns, so it has to follow the calls above that work on the stored folder.
    world.resources = !world.resourcesPath.empty();
    world.savedAtStart = false;
    SaveToPrefs();
  });
  ResetCurrentWorld(true);
}

bool SavedWorldManager::LeaveWorldFor(const engine::Type& screen,
                                      States::StartParameterPtr parameter) {
  // With no world loaded there is nothing to save, and the screen is changed at once. If a save
  // fails, the player stays in the world and the caller gets false.
  if (GetLoadedWorld()) {
    if (!SaveWorldAndData()) {
      Notices::NotSaved(true);
      return false;
    }
    TakeThumbnail();
  }
  RemoveCurrentWorld();
  UnloadCraftGameplay();
  Get<StateMachineManager>().Reset();
  Get<StateMachineManager>().PushState(screen, std::move(parameter));
  return true;
}

void SavedWorldManager::OnReturnToTitleScreen() {
  // The result can be ignored, since LeaveWorldFor has already shown the notice if the save
  // failed.
  LeaveWorldFor(engine::Type::Of<States::TitleState>());
}

void SavedWorldManager::RemoveCurrentWorld() {
  // Saves the world as it is now, so that it matches the player's inventory.
  Get<GameCallbacksManager>().KeepMoment();
  Engine::RemoveWorld();
  WorldPlayerPrefs::get().ClearAll();
  Get<GameCallbacksManager>().Restart();
}

void SavedWorldManager::UnloadCraftGameplay() {
  // RemoveCurrentWorld may have removed the world already, so this call can come second.
  Engine::RemoveWorld();
  if (States::IsWorldOpen()) States::ReturnToPlay();
  engine::Scenes::Unload("Gameplay");
}
