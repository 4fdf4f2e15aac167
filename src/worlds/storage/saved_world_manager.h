// Manages the player's worlds (save games): the list of worlds, the chosen world, and the change
// from one world to another.
//
//   auto& worlds = Manager::Get<SavedWorldManager>();
//   worlds.ChangeWorld(worlds.AddNewUserWorld("Meadow"), true);   // saves the loaded world first
//
// The chosen (current) world is the one that is loaded next. The loaded world is the one around the
// player, and every save goes there. The two differ only while the player changes worlds.
#pragma once

#include "common/core/stored_record.h"
#include "framework/managers/game_callbacks.h"
#include "framework/states/state.h"
#include "ports/savers.h"
#include "worlds/storage/files_loader.h"
#include "worlds/storage/world_data.h"

/// A start parameter that makes the play screen save the world as soon as it starts, if
/// `shouldSaveWorld` is set.
struct ShouldSaveParameter : States::StartParameter {
  explicit ShouldSaveParameter(bool save) : shouldSaveWorld(save) {}
  bool shouldSaveWorld;
};

class SavedWorldManager : public Common::Managers::Manager,
                          public Common::Managers::IGameCallbacksListener,
                          public Common::Managers::WorldSettingsSaver,
                          public FilesLoader {
 public:
  static constexpr const char *BASE_WORLD_ID = "pellmor.world1", *prefsWorldKey = "worlds.data",
                              *prefsSlotsCounterKey = "worlds.slots.counter",
                              *currentWorldIndexKey = "worlds.current";
  /// The key, in a world's folder, of the id of the world whose gate created it. Other worlds lack
  /// it.
  static constexpr const char* OriginKey = "adventure.gate.origin";

  int worldCount = 1;  // how many worlds come with the game
  /// The spawn points of the game's own worlds, by WorldData::ShippedNumber. Unless
  /// `forceStartPosition` is set, they are used only in the run of the game that first creates the
  /// list of worlds.
  std::vector<engine::vec3> StartingPositions;
  bool forceStartPosition = false;
  bool restrictWorldSaving = false;  // true: a loaded world is always reloaded, never resumed
  /// True adds ".ios" to the folder name of the worlds that come with the game.
  bool addIosSuffixToPath = false;
  DESCRIBE(SavedWorldManager, Manager, worldCount, StartingPositions, forceStartPosition,
           restrictWorldSaving, addIosSuffixToPath)

  // The list of worlds, which is never empty
  const std::vector<WorldDataPtr>& worlds();
  /// Returns the worlds with the most recently chosen first, and sets `lastUsed` and `selected` on
  /// that one alone.
  std::vector<WorldDataPtr> GetAllWorlds();
  /// Returns the world with this id, or null if there is none.
  WorldDataPtr GetWorldById(const std::string& id);
  /// Returns the index in worlds(), or -1 if there is no such world.
  int GetIndexWorldById(const std::string& id);
  /// Creates a world without choosing it, and returns its id. `landscape` is a key of
  /// Landscape::All; if it is empty, one is picked at random.
  std::string AddNewUserWorld(const std::string& name, const std::string& landscape = "");
  /// Appends a world of the shop to the list, unless its id is listed already.
  void AddDownloadedWorld(WorldDataPtr world);
  std::string GetNameOfNewWorld();
  void RenameWorld(const std::string& id, const std::string& newName);
  /// Deletes the world and all its stored data. If it was the chosen world, the most recently
  /// played one becomes chosen.
  void DeleteWorld(const std::string& id);
  /// Counts the listed worlds that the player created himself.
  int GetNumberOfUsedSlots();
  /// Returns the serial number in the id of a world that the player created; 0 for other worlds.
  static int GetWorldCounterFromId(const std::string& id);

  // The chosen world
  WorldData& GetCurrentWorld();
  int currentWorldDataIndex();
  /// Chooses the world at this index of worlds(). An index out of range is ignored.
  void SetCurrentWorldDataIndex(int index);
  /// Makes the world the chosen one. Returns false if it doesn't exist, or is already chosen and
  /// loaded.
  bool TryToSelectWorldById(const std::string& id);
  /// Whether the chosen world was never saved, and so must be saved when play starts.
  bool ShouldSaveAtSelect() { return !GetCurrentWorld().savedAtStart; }

  // The loaded world
  /// Returns the world that is loaded around the player, or null while there is none.
  WorldDataPtr GetLoadedWorld();
  /// Whether the player can resume the chosen world: it is the loaded one, and
  /// `restrictWorldSaving` is off.
  bool CanReturnToGame();
  /// Whether the player can go on in the world with this id without loading it.
  bool CheckIfCurrentAndValid(const std::string& id);
  /// Reports to the statistics that the player entered the world.
  void OnPlayWorld(const std::string& id);
  /// Saves the world's blocks and all its records in one transaction, and flushes the store.
  /// Returns false if they didn't reach the disk. They then stay in memory, and the caller should
  /// tell the player (notices.h).
  [[nodiscard]] bool SaveWorldAndData();
  /// Schedules the world's thumbnail, which is taken after five seconds of play.
  void CheckIfMakeScreenShoot();
  /// Takes the loaded world's thumbnail now.
  void TakeThumbnail();

  // Changing worlds
  /// Shows the loading screen and loads another world over the next frames, after saving the loaded
  /// one if `save` is set. The player stays where he is if the world doesn't exist, is the one he
  /// can resume, or the save fails.
  void ChangeWorld(const std::string& id, bool save);
  /// Loads the chosen world as it was last saved. With `shouldSave`, the world is saved as soon as
  /// play starts.
  void ResetCurrentWorld(bool shouldSave);
  /// Deletes everything that was done in the chosen world, and loads it again from its seed. It
  /// stays known whose gate created the world.
  void RestartCurrentWorld();
  /// Unloads the world's chunks and records, and discards its unsaved changes.
  void RemoveCurrentWorld();
  /// Unloads the world's scene without saving. Save first.
  static void UnloadCraftGameplay();
  /// Saves and unloads the world, and opens another screen. If the save fails, it tells the player,
  /// keeps the world and returns false. Pushing a LoadLevelState without a parameter loads the
  /// world again.
  bool LeaveWorldFor(const engine::Type& screen, States::StartParameterPtr parameter = {});
  void OnReturnToTitleScreen();

  void SaveWorldSettings() override;
  void KeepChanges() override;
  void Init() override;
  void OnFrame() override;
  void OnGameplayStarted() override;
  void OnQuit() override;

  // Called by the voxel engine
  std::string GetCurrentPath() override { return GetCurrentWorld().GetPath(); }
  std::string GetCurrentLandscape() override { return GetCurrentWorld().landscape; }
  void LoadWorldSettings() override;
  void CheckSavingPath() override;

 private:
  /// The worlds that come with the game, as they are before their first visit.
  std::vector<WorldDataPtr> DefaultWorlds() const;
  /// Fills an empty list with the worlds that the store holds and those that come with the game.
  void RebuildList();
  void SaveToPrefs() const;
  static std::string CreateNewWorldIndentifier(const std::string& userName);
  engine::Routine SaveAndGo(std::string id, bool save);
  engine::Routine MakeScreenshot();
  void StoreThumbnail(WorldData& world, const std::string& png);

  Common::Utils::StoredRecord<WorldsList> list_{prefsWorldKey, Common::Utils::RecordForm::OneLine};
  engine::RunningRoutine screenshot_;
  bool wasWarnedNotSaved_ = false;  // by closing the window, since the last successful write
};
