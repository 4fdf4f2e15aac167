// The player's worlds (save games): which there are, which one is chosen, and how one is left for
// another.
//
//   auto& worlds = Manager::Get<SavedWorldManager>();
//   worlds.ChangeWorld(worlds.AddNewUserWorld("Meadow"), true);   // saves the one that is played
//
// The chosen world is what play begins with next. The loaded world is the one around the player,
// and everything that is saved goes there. They differ while one is left for the other.
#pragma once

#include "common/core/stored_record.h"
#include "framework/managers/game_callbacks.h"
#include "framework/states/state.h"
#include "ports/savers.h"
#include "worlds/storage/files_loader.h"
#include "worlds/storage/world_data.h"

/// Makes the play screen save the world as soon as it starts.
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

  int worldCount = 1;  // that come with the game
  /// Where a player begins in those; applied at each start of play with `forceStartPosition`.
  std::vector<engine::vec3> StartingPositions;
  bool forceStartPosition = false;
  bool restrictWorldSaving = false;  // a loaded world is never returned to
  bool addIosSuffixToPath = false;   // the game's own worlds lie in a folder that ends in ".ios"
  DESCRIBE(SavedWorldManager, Manager, worldCount, StartingPositions, forceStartPosition,
           restrictWorldSaving, addIosSuffixToPath)

  // The list. There is always a world in it.
  const std::vector<WorldDataPtr>& worlds();
  /// The one that was chosen last comes first, and is marked as such.
  std::vector<WorldDataPtr> GetAllWorlds();
  /// None if there is no such world.
  WorldDataPtr GetWorldById(const std::string& id);
  /// -1 if there is no such world.
  int GetIndexWorldById(const std::string& id);
  /// Returns the new world's id. The world isn't chosen yet. Its landscape is one of
  /// Landscape::All; without one, it is drawn.
  std::string AddNewUserWorld(const std::string& name, const std::string& landscape = "");
  /// Adds one that came with the game, at the end of the list.
  void AddDownloadedWorld(WorldDataPtr world);
  std::string GetNameOfNewWorld();
  void RenameWorld(const std::string& id, const std::string& newName);
  /// With all that is stored of it. If it was the chosen one, the one before it is.
  void DeleteWorld(const std::string& id);
  /// How many worlds the player has made, of those that are there.
  int GetNumberOfUsedSlots();
  /// The running number in the id of a world that the player made.
  static int GetWorldCounterFromId(const std::string& id);

  // The chosen world
  WorldData& GetCurrentWorld();
  int currentWorldDataIndex();
  /// A place in the list; ignored if there is no world there.
  void SetCurrentWorldDataIndex(int index);
  /// False if there is no such world, or it is the chosen one and loaded.
  bool TryToSelectWorldById(const std::string& id);
  /// It was never saved whole.
  bool ShouldSaveAtSelect() { return !GetCurrentWorld().savedAtStart; }

  // The loaded world
  /// None while there is none.
  WorldDataPtr GetLoadedWorld();
  /// The chosen world is the loaded one: the player can simply go on.
  bool CanReturnToGame();
  /// Whether the player can go on in the world with this id without loading it.
  bool CheckIfCurrentAndValid(const std::string& id);
  void OnPlayWorld(const std::string& id);
  /// Its blocks, its settings and all that features keep: everything or nothing. False if that is
  /// not on disk now. Nothing is lost then as long as the game runs: tell the player (notices.h).
  [[nodiscard]] bool SaveWorldAndData();
  /// Makes a picture of it for the list, once the player has been in it for some seconds.
  void CheckIfMakeScreenShoot();
  /// Makes one now: the player leaves it like this.
  void TakePicture();

  // On the way
  /// Leaves for another world. If there is no such world, or the save fails, the player stays.
  void ChangeWorld(const std::string& id, bool save);
  /// Loads the chosen world anew, as it was saved. `shouldSave` saves it when it has started.
  void ResetCurrentWorld(bool shouldSave);
  /// Loads the chosen world as it was on its first day: all that was ever done there is gone.
  void BeginCurrentWorldAnew();
  /// Takes the loaded world away, with all that was not saved.
  void RemoveCurrentWorld();
  /// Makes room for another scene. Save first.
  static void UnloadCraftGameplay();
  /// The way out of the world, to another screen and whatever scene that loads. False if the world
  /// can't be saved: then the player stays in it, and is told why. A LoadLevelState without a
  /// parameter brings him back.
  bool LeaveWorldFor(const engine::Type& screen, States::StartParameterPtr parameter = {});
  void OnReturnToTitleScreen();

  void SaveWorldSettings() override;
  void KeepChanges() override;
  void Init() override;
  void OnGameplayStarted() override;
  void OnQuit() override;

  // For the blocks' world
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
  void KeepPicture(WorldData& world, const std::string& png);

  Common::Utils::StoredRecord<WorldsList> list_{prefsWorldKey, Common::Utils::RecordForm::OneLine};
  engine::RunningRoutine screenshot_;
};
