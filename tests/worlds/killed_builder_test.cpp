// Kills the game while the player builds, digs, collects items and buys. The stored land,
// inventory, money and quests must then all be of the same moment, not long before.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "crafting/crafting_manager.h"
#include "interactive/pickups.h"
#include "player/inventory/player_data.h"
#include "ports/crafting.h"
#include "ports/quests.h"
#include "ports/soft_currency.h"
#include "tests/engine/victim.h"
#include "tests/worlds/play.h"
#include "voxel/types/voxel.h"

namespace {
using namespace Play;
using Dunmarl::Engine, Dunmarl::VoxelInfo;
namespace Store = engine::Store;

// BlocksPut and BlocksDug are the ids of quests.
constexpr int Price = 3, Cells = 8, BlocksPut = 48, BlocksDug = 41;
constexpr auto Actions = "test.actions", CoinsAtStart = "test.coins";
constexpr double MaxLostTime = 10;  // seconds

/// A report of the killed game: how many actions it had done at a time.
struct Report {
  int actions;
  double time;
};

struct Player {
  Player() {
    stool = **std::ranges::find(Manager::Get<CraftingManager>().GetCraftableList(), "Stool",
                                &Craftable::name);
    Do("go 0 80 0");
    Cell(0, 78, 0);
    Pass(0.1);
    if (Store::Has(CoinsAtStart)) return;
    SoftCurrency::get().OnSoftCurrencyChange(5000);
    Store::Set(CoinsAtStart, SoftCurrency::get().GetSoftCurrency());
  }

  static VoxelInfo CellOf(int i) { return Engine::PositionToVoxelInfo({i % 4, 78, i / 4}); }
  int InInventory() const { return items.GetCraftableCount(stool.id); }

  /// Checks that every stool that was paid for exists exactly once: placed, dropped or in the
  /// inventory.
  void Check() const {
    int built = 0, dropped = 0;
    for (int i = 0; i < Cells; ++i) built += CellOf(i).GetVoxel() == stool.blockId;
    engine::FindFirst<Pickups>()->ForEach([&](const Pickup& pickup, engine::vec3) {
      dropped += pickup.kind == PickupKind::Craftable && pickup.id == stool.id;
    });
    const auto& quests = PlayerData::get().playerQuests;
    const int spent = Store::GetInt(CoinsAtStart) - SoftCurrency::get().GetSoftCurrency(),
              standing = quests.GetQuestProgress(BlocksPut) - quests.GetQuestProgress(BlocksDug);
    // A quest stops counting once it is passed.
    const bool counted = quests.IsQuestPassed(BlocksDug) || standing == built;
    if (spent == Price * (built + dropped + InInventory()) && counted) return;
    std::printf(
        "%d coins spent; %d stools built, %d lying, %d in the bag; by the quests %d stand\n", spent,
        built, dropped, InInventory(), standing);
    std::fflush(stdout);
    std::abort();
  }

  void Act(unsigned random) {
    const VoxelInfo cell = CellOf(int(random / 4 % Cells));
    Store::Set(Actions, Store::GetInt(Actions) + 1);
    if (random % 4 == 0) {
      SoftCurrency::get().TryToBuySomething(
          Price, [&] { items.AddCraftable(stool.id, 1); }, [] {});
    } else if (cell.GetVoxel() == stool.blockId) {
      Dunmarl::Voxel::DestroyBlock(cell);
      Store::WriteSoon();  // any code may ask for a write between these two changes
      Quests::get().OnBlockDestroyed(std::uint16_t(stool.blockId));
    } else if (InInventory() > 0 &&
               Dunmarl::Voxel::PlaceBlock(cell, std::uint16_t(stool.blockId))) {
      items.AddCraftable(stool.id, -1);
      Quests::get().OnBlockPut(std::uint16_t(stool.blockId));
    }
  }

  PlayerItems& items = PlayerData::get().playerItems;
  Craftable stool;
};

TEST(BuilderVictim, DISABLED_PlaysUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("BUILDER_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!Store::Open()) std::abort();
  Start();
  Player player;
  std::mt19937 random(NextSeed());
  bool writes = false;
  Store::BeforeWriting().Add([&] { writes = true; });
  while (true) {
    player.Check();
    player.Act(random());
    Pass(random() % 8 ? 0.05 : 1);
    // Stepped time is faster than the disk, so the test waits for each write.
    if (writes) Store::Flush();
    writes = false;
    const Report report{Store::GetInt(Actions), engine::Clock::SinceStart()};
    if (write(3, &report, sizeof report) != sizeof report) std::abort();
  }
}

TEST(KilledBuilder, FindsLandItemsAndMoneyOfTheSameMoment) {
  const std::string folder = FreshFolder();
  setenv("BUILDER_FOLDER", folder.c_str(), 1);
  std::mt19937 random(NextSeed());
  for (int life = 0; life < 12; ++life) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    const pid_t child = StartVictim("BuilderVictim.*", pipes[1]);
    close(pipes[1]);
    std::vector<Report> reports;
    Report report;
    auto listen = [&] {
      const bool heard = read(pipes[0], &report, sizeof report) == long(sizeof report);
      if (heard) reports.push_back(report);
      return heard;
    };
    EXPECT_TRUE(listen()) << "the stored data isn't of one moment";
    usleep(random() % 500'000);
    ::kill(child, SIGKILL);
    int status;
    waitpid(child, &status, 0);
    while (listen()) {
    }
    close(pipes[0]);
    ASSERT_EQ(WTERMSIG(status), SIGKILL) << "it didn't add up while the game ran";

    engine::Device::SetDataFolder(folder);
    ASSERT_TRUE(Store::Open());
    for (const Report& earlier : reports)
      if (earlier.time < reports.back().time - MaxLostTime) {
        ASSERT_GE(Store::GetInt(Actions), earlier.actions);
      }
    Store::Close();
    engine::Device::SetDataFolder("");
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
