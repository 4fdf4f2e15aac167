// Kills the game while worlds are changed, saved and switched.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "common/core/json.h"
#include "engine/device.h"
#include "engine/store/store.h"
#include "tests/engine/victim.h"
#include "tests/worlds/play.h"
#include "voxel/core/engine.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/store/chunk_text.h"
#include "worlds/storage/save_transforms_manager.h"

namespace {
using namespace Play;
using Dunmarl::Index;
namespace Store = engine::Store;

/// Cells in chunks of several regions. In each world they all hold the same mark, made from the
/// numbers of the world and of its last change.
constexpr Index Cells[] = {{0, 80, 0}, {20, 80, 0}, {0, 80, 20}, {-20, 80, -20}, {3, 80, 0}};
int Mark(int world, int change) { return 2000 + change * 2 + world; }

/// A save that has reached the disk, as the killed game reports it.
struct Saved {
  int world = 0, change = 0;
  bool isComplete = true;  // the player and all records were saved, too, not only the blocks
};

// ---- The game that gets killed ------------------------------------------------------------------

[[noreturn]] void Fail(const char* why) {
  std::puts(why);
  std::fflush(stdout);
  std::abort();
}

struct Builder {
  explicit Builder(const std::vector<WorldDataPtr>& worlds) : worlds(worlds) { Arrive(); }

  /// Checks that all marks and the raft are of the same save.
  void Arrive() {
    Do("go 0 80 0");
    int mark = Cell(0, 80, 0);
    for (Index cell : Cells)
      if (Cell(cell.x, cell.y, cell.z) != mark || (mark && mark % 2 != world))
        Fail("The cells are not of one save");
    change = mark ? (mark - 2000) / 2 : 0;
    Pass(1.5);
    const auto rafts = std::ranges::count_if(engine::FindAll<SaveTransform>(), [](auto* object) {
      return object->Owner().Name() == "Raft";
    });
    if (rafts > 1 || (mark && rafts == 0)) Fail("The raft is not there once");
    if (rafts == 0) Do("place 6 80 0 raft");  // placed objects are stored at once
  }
  void Build() {
    ++change;
    for (Index cell : Cells) Put(cell.x, cell.y, cell.z, Mark(world, change));
    Do(engine::Join("go 0 80 ", change / 100.0));
  }
  void Tell(bool isComplete) {
    Saved saved{world, change, isComplete};
    if (write(3, &saved, sizeof saved) != sizeof saved) Fail("Nobody listens");
  }

  const std::vector<WorldDataPtr>& worlds;
  int world = Worlds().currentWorldDataIndex(), change = 0;
};

TEST(WorldsVictim, DISABLED_BuildsUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("WORLDS_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!Store::Open()) Fail("Another game runs");
  Start();
  if (Worlds().worlds().size() < 2) Worlds().AddNewUserWorld("second");
  Builder builder(Worlds().worlds());
  std::mt19937 random(NextSeed());
  while (true) {
    builder.Build();
    switch (random() % 4) {
      case 0:
        if (!Worlds().SaveWorldAndData()) Fail("The disk refuses");
        builder.Tell(true);
        break;
      case 1:
        Dunmarl::Engine::SaveWorld();
        while (Dunmarl::ChunkDataFiles::SavingChunks) Pass(0.05);
        if (!Store::Flush()) Fail("The disk refuses");
        builder.Tell(false);
        break;
      case 2:
        Pass(0.1);
        break;
      case 3:
        const bool save = random() % 2;
        Worlds().ChangeWorld(Worlds().worlds()[1 - builder.world]->uniqueId, save);
        WaitForWorld();
        if (save) builder.Tell(true);
        builder.world = 1 - builder.world;
        builder.Arrive();
    }
  }
}

// ---- The data that it leaves --------------------------------------------------------------------

/// Returns the mark in a stored cell, or 0 if its chunk was never stored.
int StoredMark(const std::string& folder, Index cell) {
  auto chunkOf = [](int v) { return int(std::floor(v / 16.0)); };
  Index chunk{chunkOf(cell.x), chunkOf(cell.y), chunkOf(cell.z)};
  using Dunmarl::ChunkDataFiles;
  FilesLoader files;  // ChunkDataFiles reads through it
  ChunkDataFiles::Open(folder);
  const std::string text = ChunkDataFiles::GetChunkData(chunk);
  if (text.empty()) return 0;
  std::vector<std::uint16_t> ids(4096);
  std::vector<std::uint8_t> rotations(4096);
  Dunmarl::DecompressData(text, ids, rotations);
  Index inside = cell - chunk * 16;
  return ids[inside.x + inside.y * 16 + inside.z * 256];
}

struct KilledGame : EngineTest {
  KilledGame() { std::filesystem::remove_all(folder); }
  ~KilledGame() override {
    Store::Close();
    engine::Device::SetDataFolder("");
    std::filesystem::remove_all(folder);
  }
  std::string folder = FreshFolder();
};

TEST_F(KilledGame, FindsBothWorldsInTheirLastSavedState) {
  setenv("WORLDS_FOLDER", folder.c_str(), 1);
  engine::Device::SetDataFolder(folder);
  std::mt19937 random(NextSeed());
  int blocks[2] = {}, completeSaves[2] = {}, saves = 0;
  int life = 0;
  for (; life < Kills() || saves <= Kills(); ++life) {
    ASSERT_LT(life, 10 * Kills()) << "hardly anything is saved";
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t child = StartVictim("WorldsVictim.*", pipes[1]);
    close(pipes[1]);
    auto listen = [&] {
      Saved saved;
      if (read(pipes[0], &saved, sizeof saved) != long(sizeof saved)) return false;
      blocks[saved.world] = saved.change;
      if (saved.isComplete) completeSaves[saved.world] = saved.change;
      ++saves;
      return true;
    };
    if (life % 4) listen();  // the other processes may be killed before their first save
    usleep(random() % 100'000);
    ::kill(child, SIGKILL);
    int status;
    waitpid(child, &status, 0);
    ASSERT_EQ(WTERMSIG(status), SIGKILL) << "it found a world damaged";
    while (listen()) {
    }
    close(pipes[0]);

    ASSERT_TRUE(Store::Open());
    auto list = Common::Utils::JSONHelper::Deserialize<WorldsList>(Store::GetText("worlds.data"));
    for (int world = 0; list && world < int(list->data.size()); ++world) {
      const std::string path = list->data[world]->GetPath();
      const int mark = StoredMark(path, Cells[0]);
      EXPECT_GE(mark, blocks[world] ? Mark(world, blocks[world]) : 0);
      for (Index cell : Cells) EXPECT_EQ(StoredMark(path, cell), mark) << "half a save";
      EXPECT_TRUE(mark == 0 || mark % 2 == world) << "from another world";
      float coordinates[3] = {};
      auto position = Store::GetText("player.position." + list->data[world]->uniqueId);
      engine::ReadNumbers(position, coordinates, 3);
      // Before the first complete save, the player is at the spawn point.
      if (completeSaves[world] > 0) {
        EXPECT_GE(std::lround(coordinates[2] * 100), completeSaves[world]);
      }
    }
    Store::Close();
  }
  std::printf("%d saves in %d lives\n", saves, life);
}

}  // namespace
