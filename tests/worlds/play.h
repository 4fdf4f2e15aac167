// Plays the whole game without a window.
#pragma once

#include "engine/device.h"
#include "engine/store/store.h"
#include "screens/play/play.h"
#include "tests/engine/fixture.h"
#include "tests/folder.h"
#include "voxel/core/engine.h"
#include "worlds/storage/saved_world_manager.h"

namespace Play {

using Common::Managers::Manager;
using Common::Managers::StateMachineManager;

SavedWorldManager& Worlds();
/// Runs a walkthrough command, and returns its answer.
std::string Do(const std::string& command);
void Pass(double seconds);

/// Waits until the chunk of a cell near the player is loaded, and returns the cell's block id.
int Cell(int x, int y, int z);
void Put(int x, int y, int z, int block);

void WaitForWorld();

/// Starts the game, or an edition of it, for a player who has played before. The title screen opens
/// after some seconds.
void StartGame(const std::string& edition = {});
/// Starts the game, and enters the chosen world.
void Start(const std::string& edition = {});
void Enter(const std::string& id, bool save = true);

/// Keeps the saved game in a temporary folder that is deleted after the test.
struct StoreTest : EngineTest {
  StoreTest();
  ~StoreTest() override;
  /// Quits the game and starts it again.
  void CloseAndStart();
  std::string folder = FreshFolder();
};

/// Starts the game and enters the world. Popups that open by themselves count as seen already.
struct GameTest : StoreTest {
  GameTest() { Start(); }
};

}  // namespace Play
