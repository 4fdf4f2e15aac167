// Tests that worlds keep their blocks, objects and player position when they are left and entered.
#include <fstream>

#include "engine/canvas/button.h"
#include "engine/canvas/text.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "engine/store/store.h"
#include "framework/managers/canvas_manager.h"
#include "screens/loading/loading_state.h"
#include "screens/popups/toast_manager.h"
#include "tests/full_disk.h"
#include "tests/worlds/play.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/core/engine.h"
#include "worlds/storage/save_transforms_manager.h"
#include "worlds/storage/world_player_prefs.h"
#include "worlds/vfs/file_webgl.h"

namespace {
using namespace Play;
namespace Store = engine::Store;
// Plays the real game through walkthrough commands and checks what survives when a world is left,
// reloaded or deleted. The fixture has already started the game and entered the base world when a
// test begins. Tests then change cells, objects or settings, leave through Enter, the title or
// CloseAndStart, and read the values back. They go near a cell first, because Cell waits for its
// chunk to load, and call Pass where something needs game time. The store lies in a temporary
// folder that outlasts CloseAndStart but not the test.
const std::string Base = SavedWorldManager::BASE_WORLD_ID;

struct WorldVisits : GameTest {
  // Counts the rafts that are loaded now; those stored with an unloaded chunk aren't found. It
  // doesn't wait as Cell does, so tests pass some time first.
  static int Rafts() {
    int count = 0;
    for (auto* object : engine::FindAll<SaveTransform>()) count += object->Owner().Name() == "Raft";
    return count;
  }
};

TEST_F(WorldVisits, OnlyTheTestWorldHasTestTerrain) {
  auto& canvas = Manager::Get<Common::Managers::CanvasManager>().canvas();
  engine::Object& panel = *engine::Instantiate("widgets/dev-panel", &canvas.Owner());
  // Each button of the panel must have a text below it, as it is read without a check.
  for (auto* button : panel.GetAllInChildren<engine::Button>())
    if (button->Owner().GetInChildren<engine::Text>()->text == "Test World") button->Click();
  WaitForWorld();
  EXPECT_EQ(Do("world"), "test");
  EXPECT_EQ(Store::GetInt("generateTestWorld"), 1);
  Enter(Base);
  // If the flag stayed, the next world would be taken for the test world too.
  EXPECT_FALSE(Store::Has("generateTestWorld"));
}

TEST_F(WorldVisits, WorldsKeepTheirBlocksObjectsAndPlayerPosition) {
  Do("go 5 76 7");
  Put(2, 75, 0, 5);
  Do("place 3 75 0 raft");
  // The slash and the Chinese letters must survive in ids, keys and the stored list.
  std::string meadow = Worlds().AddNewUserWorld("Meadow / 草地");
  Enter(meadow);
  EXPECT_EQ(Do("world"), "Meadow / 草地");
  Do("go 0 80 0");
  // The same cell is used in both worlds: 5 in the first, 0 and then 1 here. A block that leaks
  // from one to the other would show.
  EXPECT_EQ(Cell(2, 75, 0), 0);
  EXPECT_EQ(Rafts(), 0);
  Put(2, 75, 0, 1);
  // No command saves the world before this, so the game must store the block and position by
  // itself.
  CloseAndStart();
  EXPECT_EQ(Do("world"), "Meadow / 草地");
  EXPECT_EQ(Cell(2, 75, 0), 1);
  EXPECT_EQ(Do("object Player position"), "0 80 0");

  Enter(Base);
  Pass(2);
  EXPECT_EQ(Cell(2, 75, 0), 5);
  EXPECT_EQ(Rafts(), 1);
  EXPECT_EQ(Do("object Raft position"), "3 75 0");
  EXPECT_EQ(Do("object Player position"), "5 76 7");
  // The log covers the whole test, so an error that changed no result is noticed too.
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

TEST_F(WorldVisits, AShippedWorldHasItsOwnSeedSettingsAndFiles) {
  // The shipped seed file ends with a line break, which the number lacks.
  EXPECT_EQ(std::to_string(Dunmarl::Engine::WorldSeed()) + "\n",
            engine::LoadText("PregeneratedWorld_pebblewick/seed"));
  EXPECT_EQ(WorldPlayerPrefs::get().GetString("greeting", ""), "hello");
  EXPECT_EQ(Harrowfs::FileWebGL::ReadAllText(Worlds().GetCurrentPath() + "/notes"),
            "of the author");
  EXPECT_EQ(Dunmarl::Engine::GetTilesetTexture(0)->Width(), 32) << "its own tiles";
  // After the restart the player's own value must win over the shipped "hello".
  WorldPlayerPrefs::get().SetString("greeting", "bye");
  CloseAndStart();
  EXPECT_EQ(WorldPlayerPrefs::get().GetString("greeting", ""), "bye");
}

TEST_F(WorldVisits, ALandscapeWithoutChestsGeneratesNone) {
  auto chests = [this](const char* landscape) {
    Enter(Worlds().AddNewUserWorld(landscape, landscape));
    Pass(3);
    int count = 0;
    // Counts in the chunks that are loaded now, so those of the previous world must be gone by
    // then.
    for (const auto& [index, chunk] : Dunmarl::ChunkManager::Chunks)
      count += int(std::ranges::count(chunk->VoxelData, 1277));
    return count;
  };
  // The hills come first to show that the count can find chests at all; otherwise the 0 of the
  // flat world would prove nothing.
  EXPECT_GT(chests("hills"), 0);
  EXPECT_EQ(chests("flat"), 0);
}

TEST_F(WorldVisits, LeavingAWorldUnsavedUndoesItsChanges) {
  Do("go 5 76 7");
  // This is the state to return to. The block and the move to 9 76 9 come after it and must be
  // lost.
  Do("world save");
  Put(2, 75, 0, 5);
  Do("go 9 76 9");
  std::string other = Worlds().AddNewUserWorld("Other");
  Enter(other, false);
  Enter(Base, false);
  EXPECT_EQ(Cell(2, 75, 0), 0);
  EXPECT_EQ(Do("object Player position"), "5 76 7");

  Put(2, 75, 0, 5);
  // Unlike leaving unsaved, a reset also drops the saved position, so the test must go back to the
  // cell before it reads it.
  Worlds().ResetCurrentWorld(false);
  WaitForWorld();
  EXPECT_NE(Do("object Player position"), "5 76 7") << "a reset begins at the start";
  Do("go 0 80 0");
  EXPECT_EQ(Cell(2, 75, 0), 0);
}

TEST_F(WorldVisits, ThePlayerCanLeaveToTheTitleAndReturn) {
  Do("go 0 80 0");
  Put(2, 75, 0, 5);
  Worlds().ChangeWorld("nobody", true);
  Pass(0.3);
  EXPECT_EQ(Do("screen"), "States.GameplayState") << "the player stays if the world doesn't exist";
  // The toast is still up when the player leaves, so the title must take it down.
  Do("toast Time to build!");
  States::OpenMenu();
  Pass(0.1);
  Do("press titleButton");
  Pass(0.2);
  EXPECT_EQ(Do("screen"), "States.TitleState");
  EXPECT_FALSE(Manager::Get<ToastManager>().toasterInstance()->showing());
  EXPECT_FALSE(States::IsWorldOpen());
  EXPECT_EQ(Do("world"), "none");
  // Each press acts on the screen that is open, so time passes in between for the next one to
  // appear.
  Do("press startButton");
  Pass(0.2);
  Do("press playButton");
  WaitForWorld();
  EXPECT_EQ(Cell(2, 75, 0), 5);
}

TEST_F(WorldVisits, OnAFullDiskNothingIsLostAndThePlayerIsWarned) {
  std::string other = Worlds().AddNewUserWorld("Other");
  Do("go 0 80 0");
  // Everything up to here is stored, so the block below is the change at stake.
  Do("world save");
  Put(2, 75, 0, 5);
  {
    // The disk is full until the end of this block.
    FullDisk full;
    // Waits up to 20 seconds of game time for a write that the game makes by itself, as no command
    // saves here. The short wait after it lets the toast appear.
    for (int i = 0; i < 200 && !Store::LastWriteFailed(); ++i) Pass(0.1);
    Pass(0.1);
    auto* toast = Manager::Get<ToastManager>().toasterInstance();
    EXPECT_TRUE(toast->showing()) << "he is told in the middle of play";
    EXPECT_EQ(Do("world save"), "not saved");
    Worlds().ChangeWorld(other, true);
    Pass(0.5);
    EXPECT_EQ(Do("screen"), "States.GenericPopupState");
    EXPECT_EQ(Worlds().GetLoadedWorld()->uniqueId, Base) << "the player stays";
    // Closes the popup, so that the way through the menu starts from the game again.
    Manager::Get<StateMachineManager>().PopState();
    States::OpenMenu();
    Pass(0.1);
    Do("press titleButton");
    Pass(0.5);
    EXPECT_EQ(Do("screen"), "States.GenericPopupState");
    EXPECT_EQ(Do("object rightButton"), "active") << "he may quit all the same";
    // Neither key may pick the choice that quits and loses the changes.
    for (const char* key : {"Enter", "Escape"}) {
      Do(engine::Join("hold ", key, " 0.1"));
      Pass(0.5);
      EXPECT_FALSE(engine::Loop::Quitting()) << key;
    }
    EXPECT_EQ(Do("screen"), "States.GameplayState");
  }
  // An empty answer means saved. The block was kept in memory all the while and is written now.
  EXPECT_EQ(Do("world save"), "");
  Enter(other);
  // Leaves the other world unsaved, so the block below must come from the save above.
  Enter(Base, false);
  EXPECT_EQ(Cell(2, 75, 0), 5);
}

TEST_F(WorldVisits, ClosingTheWindowWarnsOnceEachTimeTheDiskIsFull) {
  Do("go 0 80 0");
  // Changes a block first, so that there is something to lose when the window closes. Escape then
  // declines to quit.
  auto closeAndGoOn = [&](int block) {
    Put(2, 75, 0, block);
    engine::Devices::Close();
    Pass(0.1);
    EXPECT_EQ(Do("screen"), "States.GenericPopupState");
    Do("hold Escape 0.1");
    Pass(0.5);
    EXPECT_FALSE(engine::Loop::Quitting());
  };
  {
    FullDisk full;
    closeAndGoOn(5);
  }
  // A save that succeeds makes the warning due again, so the next full disk warns once more.
  // Closing a second time during the same full disk quits.
  EXPECT_EQ(Do("world save"), "");
  Pass(0.1);
  FullDisk full;
  closeAndGoOn(0);
  engine::Devices::Close();
  Pass(0.1);
  EXPECT_TRUE(engine::Loop::Quitting());
}

TEST_F(WorldVisits, ADamagedStoreIsRepairedAndThePlayerIsToldOnce) {
  Do("go 0 80 0");
  Put(2, 75, 0, 5);
  // These are the steps of CloseAndStart, split up so that the file can be damaged while the game
  // is closed.
  engine::Loop::Quit();
  engine::Loop::Reset();
  // Overwrites the first 4096 bytes and leaves the rest. The stream is temporary, so the bytes are
  // written out before the store opens again.
  std::fstream(folder + "/store.db").write(std::string(4096, '~').data(), 4096);
  engine::Clock::UseSteppedTime();
  // The first round repairs the file and tells the player. The second opens the repaired file,
  // finds nothing to do and stays silent. The block must be there both times.
  for (bool repaired : {true, false}) {
    ASSERT_TRUE(Store::Open());
    EXPECT_EQ(Store::LastRepair().needed, repaired);
    StartGame();
    Pass(4);
    EXPECT_EQ(Do("screen"), repaired ? "States.GenericPopupState" : "States.TitleState");
    Manager::Get<StateMachineManager>().SetState<States::LoadLevelState>();
    WaitForWorld();
    Do("go 0 80 0");
    EXPECT_EQ(Cell(2, 75, 0), 5);
    engine::Loop::Quit();
    engine::Loop::Reset();
    engine::Clock::UseSteppedTime();
  }
}

TEST_F(WorldVisits, DeletingAWorldRemovesAllItsDataButNoOtherData) {
  std::string doomed = Worlds().AddNewUserWorld("Doomed");
  Enter(doomed);
  Do("go 0 80 0");
  Put(2, 75, 0, 1);
  Do("world save");
  // One block is saved and this one is not, so the deletion must deal with stored and with pending
  // changes.
  Put(3, 75, 0, 1);
  WorldPlayerPrefs::get().SetString("pets", "a dog");
  std::string path = Worlds().GetCurrentPath();
  // Looks for the word anywhere in a key, as the id may stand at its start, middle or end.
  auto entries = [](const std::string& word) {
    return std::ranges::count_if(Store::Keys(""),
                                 [&](const auto& key) { return key.find(word) != key.npos; });
  };
  EXPECT_GT(entries(doomed), 3);
  Worlds().DeleteWorld(doomed);
  // Compares addresses: the current world must be the very entry of the list, not a copy.
  EXPECT_EQ(&Worlds().GetCurrentWorld(), Worlds().GetWorldById(Base).get());
  EXPECT_FALSE(Worlds().CanReturnToGame());
  EXPECT_FALSE(Harrowfs::FileWebGL::Exists(path + "/cities.dat"));
  EXPECT_TRUE(Worlds().SaveWorldAndData());  // a prompt that is still open may offer to save
  // Gives a late write the time to bring back a key of the deleted world.
  Pass(1);
  EXPECT_EQ(entries(doomed), 0);

  Enter(Base);
  Do("go 0 80 0");
  // The cells and settings of the deleted world must not end up in the one that is entered next.
  EXPECT_EQ(Cell(2, 75, 0), 0);
  EXPECT_EQ(Cell(3, 75, 0), 0);
  EXPECT_FALSE(WorldPlayerPrefs::get().HasString("pets"));
  EXPECT_EQ(std::to_string(Dunmarl::Engine::WorldSeed()) + "\n",
            engine::LoadText("PregeneratedWorld_pebblewick/seed"));
}

TEST_F(WorldVisits, PlacedObjectsAreUnloadedAndLoadedWithTheirChunk) {
  Do("go 0 75 0");
  Cell(3, 75, 0);
  Do("place 3 75 0 raft");
  Do("place 5 75 0 raft");
  engine::FindObject("Raft")->SetPosition({20, 75, 0});  // it drifts into the next chunk
  // The second visit loads what was stored after the first one, so an object that is lost or
  // doubled by storing it again is found.
  for (int visit = 0; visit < 2; ++visit) {
    Do("go 400 75 0");
    Pass(3);
    EXPECT_EQ(Rafts(), 0);
    Do("go 0 75 0");
    Pass(3);
    EXPECT_EQ(Rafts(), 2);
  }
  // A set drops equal values, so two entries mean that the rafts stand at different places, one of
  // them where it drifted to.
  std::set<float> positions;
  for (auto* object : engine::FindAll<SaveTransform>())
    if (object->Owner().Name() == "Raft") positions.insert(object->Owner().Position().x);
  EXPECT_EQ(positions.size(), 2u);
  EXPECT_TRUE(positions.contains(20));

  // The despawned raft must stay away although the world is left unsaved, and the other one must
  // return.
  engine::FindObject("Raft")->Get<SaveTransform>()->Despawn();
  std::string other = Worlds().AddNewUserWorld("Other");
  Enter(other, false);
  Enter(Base, false);
  Do("go 0 75 0");
  Pass(2);
  EXPECT_EQ(Rafts(), 1);
}

TEST_F(WorldVisits, STColorModuleStoresTheColourOfEachObject) {
  engine::Object& module = engine::CreateObject("painted");
  // The module is added below the manager before the crate is placed, so it is there when the
  // crate is stored.
  module.SetParent(&Manager::Get<STManager>().Owner());
  module.Add<STColorModule>();
  Do("go 0 75 0");
  Cell(3, 75, 0);
  Do("place 3 75 0 painted-crate");
  // Searches anew each time, because the crate is destroyed with its chunk and a kept pointer
  // would dangle.
  auto look = [] { return engine::FindObject("Painted")->Get<engine::Renderer>(); };
  const engine::Color red{1, 0, 0, 1};
  look()->OwnMaterial().color = red;
  Do("go 400 75 0");
  Pass(3);
  // The crate is really gone, so the colour below comes from the stored record.
  EXPECT_FALSE(engine::FindObject("Painted"));
  Do("go 0 75 0");
  Pass(3);
  ASSERT_TRUE(engine::FindObject("Painted"));
  EXPECT_EQ(look()->materials.at(0)->color, red);
}

TEST_F(WorldVisits, ObjectsStoredByOlderVersionsAreLoaded) {
  WorldPlayerPrefs::get().SetString("transforms", R"({"lastId": 7, "transforms": {"372029405": {
      "7": {"prefabId": 7, "prefabName": "raft", "prefabPosition": {"x": 3, "y": 75, "z": 0},
            "prefabRotation": {"x": 0, "y": 0, "z": 0, "w": 1}, "prefabControllerRadius": 0.5}}}})");
  // The first start reads the old record, and the second reads what the game has stored since.
  // Neither may lose or double the raft.
  for (int visit = 0; visit < 2; ++visit) {
    CloseAndStart();
    Do("go 0 75 0");
    Pass(3);
    EXPECT_EQ(Rafts(), 1);
    EXPECT_EQ(Do("object Raft position"), "3 75 0");
  }
}

/// Stores its hits with the boat, and records the block that the boat came from and why it was
/// removed.
struct Hull : engine::Component, Remembered, Dunmarl::MadeFromBlock {
  DESCRIBE(Hull, engine::Component)
  static inline std::vector<Leaving> left;
  // Remember stores the hits but not the block. After a reload the block is known only if
  // InitAfterSpawnByPlayer is called again.
  int hits = 0, block = 0;
  void InitAfterSpawnByPlayer(std::uint16_t from) override { block = from; }
  void Remember(Common::Model::Settings& record) const override { record.SetInt("hits", hits); }
  void Recall(const Common::Model::Settings& record) override { hits = record.GetInt("hits", 0); }
  void OnLeave(Leaving how) override { left.push_back(how); }
};
REGISTER_COMPONENT(Hull)

struct Spawner : Dunmarl::VoxelEvents {
  using VoxelEvents::SpawnInWorld;
};

TEST_F(WorldVisits, PersistentObjectsKeepTheirStateAndAreToldWhyTheyAreRemoved) {
  Do("go 0 75 0");
  Cell(3, 75, 0);
  // The list is static, so it outlives each boat and would keep entries of earlier tests.
  Hull::left.clear();
  auto boat = [] { return engine::FindFirst<Hull>(); };
  auto original = engine::Load<engine::Template>("boat");
  // The 20 at the end is the block that the boat is made from, and is checked again after the
  // reload.
  Spawner::SpawnInWorld(*original, Dunmarl::Engine::PositionToVoxelInfo({3, 75, 0}), {3, 75, 0},
                        engine::NoTurn, 20);
  boat()->hits = 2;
  EXPECT_EQ(&boat()->Owner().GetScene(), &Dunmarl::Engine::EngineInstance->Owner().GetScene());
  Do("go 400 75 0");
  Pass(3);
  EXPECT_FALSE(boat());
  Do("go 0 75 0");
  Pass(3);
  ASSERT_TRUE(boat());
  EXPECT_EQ(boat()->hits, 2);
  EXPECT_EQ(boat()->block, 20);
  // Unlike unloading, this removes the boat for good, so the next visit must not bring it back.
  boat()->Owner().Get<STController>()->Leave(Leaving::Destroyed);
  Do("go 400 75 0");
  Pass(3);
  Do("go 0 75 0");
  Pass(3);
  EXPECT_FALSE(boat());
  // One entry for each removal: the first trip unloaded the boat, and the second found none to
  // unload.
  EXPECT_EQ(Hull::left, (std::vector{Leaving::Unloaded, Leaving::Destroyed}));
}

TEST_F(WorldVisits, TheThumbnailOfAWorldIsTakenDuringPlay) {
  ASSERT_TRUE(engine::Window::Open("tests", 300, 150, true));
  auto& world = Worlds().GetCurrentWorld();
  // Uses long frames, because drawing is slow.
  auto pass = [](double seconds) { engine::Loop::Run(seconds, 0.25); };
  // The claim holds the pause until Release. Ten seconds would otherwise be enough for a picture
  // to be tried.
  Common::Claim pause(Manager::Get<StateMachineManager>().paused);
  pass(10);
  EXPECT_FALSE(world.screenWasMade) << "in a pause";
  pause.Release();
  // Waits at most 50 seconds of game time, and stops as soon as the picture is there.
  for (int i = 0; i < 200 && !world.screenWasMade; ++i) pass(0.25);
  auto picture = world.GetThumbnailImage();
  ASSERT_TRUE(picture);
  // 99 is 0.33 of the window's 300, and 0.33 of 150 is 49.5, which becomes the even 50.
  EXPECT_EQ(picture->Size(), engine::vec2(99, 50)) << "halves go to the even side";
}

}  // namespace
