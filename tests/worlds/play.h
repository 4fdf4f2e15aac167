// The whole game, played without a window.
#pragma once

#include <unistd.h>

#include <filesystem>

#include "common/core/calendar.h"
#include "engine/core/scene.h"
#include "engine/device.h"
#include "engine/graphics/window.h"
#include "engine/store/store.h"
#include "engine/walkthrough/command.h"
#include "framework/game_setup.h"
#include "options/global_settings.h"
#include "screens/loading/loading_state.h"
#include "screens/play/play.h"
#include "tests/engine/fixture.h"
#include "tests/folder.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

namespace Play {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

inline SavedWorldManager& Worlds() { return Manager::Get<SavedWorldManager>(); }
/// Runs a walkthrough's command.
inline std::string Do(const std::string& command) { return engine::RunCommand(command); }
inline void Pass(double seconds) { engine::Loop::Run(seconds, 0.05); }

/// Of a block near the player, once its chunk is there.
inline int Cell(int x, int y, int z) {
  std::string answer;
  for (int i = 0; i < 100 && (i == 0 || answer == "none"); ++i) {
    answer = Do(engine::Join("cell ", x, " ", y, " ", z));
    if (answer == "none") Pass(0.1);
  }
  return std::stoi(answer);
}
inline void Put(int x, int y, int z, int block) {
  Cell(x, y, z);
  Do(engine::Join("put ", x, " ", y, " ", z, " ", block));
}

inline void WaitForWorld() {
  for (int i = 0; i < 100; ++i) {
    Pass(0.1);
    if (States::IsPlaying()) return;
  }
  ADD_FAILURE() << "no world after 10 seconds";
}

/// Starts the game, or an edition of it, for a player who was there before. It goes on to the title
/// by itself.
inline void StartGame(const std::string& edition = {}) {
  engine::Window::Close();  // of an earlier test: drawing each frame would take minutes
  engine::Window::SetSize(1280, 720);
  engine::Resources::MountContent();
  engine::Resources::Mount(TestFolder + "/worlds/content");
  for (const auto& folder : EditionFolders(edition)) engine::Resources::Mount(folder);
  engine::Store::Set("hasShownClothsChanging", 1);
  engine::Store::Set("hasShownMultiPageTutorial", 1);
  engine::Store::Set("DRLastShown", static_cast<int>(Today()));  // today's box
  engine::Store::Set("guides.firstSteps", 2);
  engine::Store::Set("nights.explained", 1);
  engine::Store::Set("playerSessionNo", 0);  // in the first run neither packs nor news open
  engine::Scenes::LoadNow("Boot");
  GlobalSettings::SetMode(GlobalSettings::MovingMode::FLYING);  // stays where it is put
  Pass(0.1);
}

/// Starts the game, and enters the chosen world.
inline void Start(const std::string& edition = {}) {
  StartGame(edition);
  Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
  if (edition.empty()) return WaitForWorld();
  Pass(4);  // it may have a screen of its own over the world
}

inline void Enter(const std::string& id, bool save = true) {
  Worlds().ChangeWorld(id, save);
  WaitForWorld();
}

/// What the player keeps goes with the test.
struct StoreTest : EngineTest {
  StoreTest() {
    engine::Device::SetDataFolder(folder);
    EXPECT_TRUE(engine::Store::Open());
  }
  ~StoreTest() override {
    engine::Store::Close();
    engine::Device::SetDataFolder("");
    std::filesystem::remove_all(folder);
  }
  /// The player closes the window and starts the game again.
  void CloseAndStart() {
    engine::Loop::Quit();
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
    ASSERT_TRUE(engine::Store::Open());
    Start();
  }
  std::string folder = FreshFolder();
};

/// A new player in the world, who has seen all that opens by itself.
struct GameTest : StoreTest {
  GameTest() { Start(); }
};

}  // namespace Play
