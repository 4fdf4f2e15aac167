// The game is killed again and again while the player earns and spends coins and tickets. After
// each kill the stored balances must add up, and so must the coins that a server keeps.
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <random>

#include "economy/player_purchases.h"
#include "economy/publisher/coin_service.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_manager.h"
#include "ports/soft_currency.h"
#include "tests/engine/victim.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
namespace Store = engine::Store;

// Store keys under which the test records what the player did
constexpr auto Actions = "test.actions", Earned = "test.earned", Offered = "test.offered",
               Tickets = "test.tickets";
void Add(const char* key, int number) { Store::Set(key, Store::GetInt(key) + number); }

std::string Piece(int number) { return std::to_string(number) + ".Body"; }
int PriceOf(int piece) { return piece % 50 + 1; }

/// A coin server that survives the killed game, because it keeps the reported changes in a file.
struct Server : CoinService {
  Server() {
    std::ifstream file(path);
    for (int id, change; file >> id >> change;) known[id] = change;
  }
  bool IsThere() override { return true; }
  void Report(const CurrencyDiff& change, const Confirmed& confirmed) override {
    const auto [entry, isNew] = known.emplace(change.id, change.change);
    if (entry->second != change.change) std::abort();  // a repeated report must be the same
    if (isNew) std::ofstream(path, std::ios::app) << change.id << ' ' << change.change << std::endl;
    confirmed(change.id % 2 ? std::optional(Coins()) : std::nullopt);
  }
  int Coins() const {
    int coins = 0;
    for (const auto& [id, change] : known) coins += change;
    return coins;
  }
  /// Returns the balance including the queued changes that weren't reported yet.
  int CoinsWithQueue() const {
    Common::Utils::StoredRecord<std::vector<CurrencyDiff>> waiting("queue_currency_diffs");
    int coins = Coins();
    for (const CurrencyDiff& change : *waiting)
      if (!known.contains(change.id)) coins += change.change;
    return coins;
  }

  const std::string path = std::getenv("PURSE_FOLDER") + std::string("/server");
  std::map<int, int> known;
};

bool AddsUp() {
  constexpr int TicketResource = 20;
  auto& items = PlayerData::get().playerItems;
  int coins = Store::GetInt(Earned);
  for (int piece = 0; piece < Store::GetInt(Offered); ++piece)
    if (items.IsItemUnlocked(Piece(piece))) coins -= PriceOf(piece);
  return coins == Store::GetInt("sc.value") && coins >= 0 &&
         items.GetResourcesCount(TicketResource) == Store::GetInt(Tickets);
}

void BuyNextPiece() {
  const int piece = Store::GetInt(Offered);
  Add(Offered, 1);
  SoftCurrency::get().TryToBuySomething(
      PriceOf(piece),
      [&] {
        Store::Flush();  // half a purchase must not reach the disk, even if a feature flushes here
        PlayerData::get().playerItems.UnlockItemById(Piece(piece), true);
      },
      [] {});
}

TEST(PurseVictim, DISABLED_TradesUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("PURSE_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!Store::Open()) std::abort();
  StartGame();
  std::mt19937 random(NextSeed());
  auto& tickets = Manager::Get<TicketsManager>();
  PlayerPurchases packages;
  Server server;
  while (AddsUp()) {
    Add(Actions, 1);
    const int number = static_cast<int>(random() % 40);
    switch (random() % 5) {
      case 0:
        SoftCurrency::get().OnSoftCurrencyChange(number);
        Add(Earned, number);
        break;
      case 1:
        if (packages.ViewVideoForCurrency(number)) Add(Earned, number);
        break;
      case 2: {
        const int change = tickets.ownedTickets() < number ? number : -number;
        tickets.AddTickets(change);
        Add(Tickets, change);
        break;
      }
      default:
        BuyNextPiece();
    }
    if (random() % 4 == 0) engine::Loop::Frame(random() % 2 ? 0.02 : 0.5);
    if (random() % 8 == 0 && write(3, "", 1) != 1) break;
  }
  std::abort();
}

TEST(KilledPurse, CoinsAndTicketsAddUpAfterEachKill) {
  const std::string folder = FreshFolder();
  setenv("PURSE_FOLDER", folder.c_str(), 1);
  engine::Device::SetDataFolder(folder);
  int actions = 0;
  for (int life = 0; life < 12 || actions < 1000; ++life) {
    ASSERT_LT(life, 100) << "nothing is kept";
    ASSERT_TRUE(LiveUntilKilled("PurseVictim.*", 100'000)) << "it didn't add up while the game ran";
    ASSERT_TRUE(Store::Open());
    EXPECT_TRUE(AddsUp());
    EXPECT_EQ(Server().CoinsWithQueue(), Store::GetInt("sc.value"));
    actions = Store::GetInt(Actions);
    Store::Close();
  }
  EXPECT_GT(Server().known.size(), 20);
  engine::Device::SetDataFolder("");
  std::filesystem::remove_all(folder);
}

}  // namespace
