// The whole game, played without a window.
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
/// Runs a walkthrough's command.
std::string Do(const std::string& command);
void Pass(double seconds);

/// Returns the block of a cell near the player, once its chunk is there.
int Cell(int x, int y, int z);
void Put(int x, int y, int z, int block);

void WaitForWorld();

/// Starts the game, or an edition of it, for a player who was there before. It goes on to the title
/// by itself.
void StartGame(const std::string& edition = {});
/// Starts the game, and enters the chosen world.
void Start(const std::string& edition = {});
void Enter(const std::string& id, bool save = true);

/// What the player keeps goes with the test.
struct StoreTest : EngineTest {
  StoreTest();
  ~StoreTest() override;
  /// The player closes the window and starts the game again.
  void CloseAndStart();
  std::string folder = FreshFolder();
};

/// A new player in the world, who has seen all that opens by itself.
struct GameTest : StoreTest {
  GameTest() { Start(); }
};

}  // namespace Play
