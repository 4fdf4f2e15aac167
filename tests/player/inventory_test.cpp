// Tests of the player's inventory and of its stored record.
#include "engine/store/store.h"
#include "framework/stats/stats_manager.h"
#include "player/inventory/player_data.h"
#include "player/inventory/player_items.h"
#include "ports/crafting.h"
#include "ports/quests.h"
#include "tests/framework/services.h"
#include "worlds/storage/player_worlds.h"

namespace {
constexpr auto Key = "player.equipment";

// Returns the raw text, so comparisons with it also depend on the order of the fields and on the
// spacing.
std::string Stored() { return engine::Store::GetText(Key); }
// Replaces the stored record before loading, so whatever an earlier inventory saved in the same
// test is gone.
PlayerItems Load(const std::string& text) {
  engine::Store::Set(Key, text);
  return PlayerItems::LoadFromPlayerPrefs();
}

/// A catalogue with a recipe for a chair (id 3), which needs two planks (resource 10) and a crafted
/// nail (id 4).
struct TestCatalogue : CraftingCatalogue {
  Craftable chair;
  TestCatalogue() {
    chair.requiredResourcesToCraft = {{10, 2}};
    chair.requiredCraftableToCraft = {{4, 1}};
    chair.name = "Chair";
    chair.craftableType = Craftable::type::Custom;
  }
  const Craftable* GetCraftable(int id) override { return id == 3 ? &chair : nullptr; }
  // Always craftable, whatever the player has, so that only the inventory checks the ingredients.
  CraftableStatus GetCraftableStatus(int) override { return CraftableStatus::Craftable; }
  // Block 400 is the chair. Other blocks, such as 1, belong to no recipe and give -1.
  int GetCraftableIdFromBlock(std::uint16_t block) override { return block == 400 ? 3 : -1; }
};

// Adds up the reported amounts for each quest type. Both kinds of report end in the same map and
// the parameter is dropped, so a test sees how much was counted but not for which item. A type
// that was never reported reads as 0.
struct CountingQuests : Quests {
  std::map<QuestType, int> counted;
  void IncreaseQuestOfType(QuestType type, int amount) override { counted[type] += amount; }
  void IncreaseQuestOfTypeParametric(QuestType type, int, int amount) override {
    counted[type] += amount;
  }
};

struct Inventory : ServicesTest {
  // The quests member is already constructed when the body calls Start, so the services start with
  // the counter in place.
  Inventory() : stats(Add<Common::Managers::StatsManager>()) { Start(); }
  Common::Managers::StatsManager& stats;
  CountingQuests quests;
};

TEST_F(Inventory, ReloadingKeepsEntriesWithNoItemsLeft) {
  PlayerData& data = PlayerData::get();
  engine::Store::Set("player.equipment",
                     R"({"resources":[{"id":5,"count":-3}],"blocks":[{"id":7,"count":0}]})");
  data.OnWorldChange();
  EXPECT_EQ(data.playerItems.GetCurrentResources().back().count, -3);
  EXPECT_EQ(data.playerItems.GetCurrentBlocks().back().id, 7);
  // An entry with count 0 gives an optional that holds 0, while a missing entry gives an empty
  // one. The next line tests the second case.
  EXPECT_EQ(data.playerItems.TryGetCraftableValue(7), 0);
  EXPECT_FALSE(data.playerItems.TryGetCraftableValue(8));
}

TEST_F(Inventory, ANewPlayerStartsWithTwoPiecesOfOneResource) {
  // Nothing has been stored yet, which makes this a new player. A record with an empty list, as at
  // the end of the test, is a different case and stays empty.
  auto items = PlayerItems::LoadFromPlayerPrefs();
  items.SaveToPrefs();
  EXPECT_EQ(Stored(), R"({"resources":[{"id":8,"count":2}],"blocks":[],"_unlockedBlock":[],)"
                      R"("_unlockedCraftablesByAd":[],"_unlockedClothes":[]})");
  EXPECT_TRUE(Load(R"({"resources":[]})").GetResourcesList().empty())
      << "a player who used them up gets no new ones";
}

TEST_F(Inventory, ChangingTheWorldReloadsItemsQuestsAndBoughtWorlds) {
  PlayerData& data = PlayerData::get();
  Quest quest;
  // Five steps are needed, so progress 1 and 2 both leave the quest unfinished.
  quest.stepsNeeded = 5;
  int questChanges = 0;
  data.playerQuests.onWorldQuestChange.Add(stats, [&](const Quest&) { ++questChanges; });
  data.playerQuests.SetWorldQuestProgress(quest, 1);
  // This piece is never part of the record written below. After the reload the count must be 7,
  // the stored number, and not 8.
  data.playerItems.AddResource(5, 1);
  ASSERT_FALSE(PlayerWorlds::IsWorldBought("castle"));
  engine::Store::Set(Key, R"({"resources":[{"id":5,"count":7}]})");
  engine::Store::Set(PlayerWorlds::WORLDS_KEY, R"([{"name":"castle","timestamp":1}])");

  data.OnWorldChange();
  EXPECT_EQ(data.playerItems.GetResourcesCount(5), 7);
  EXPECT_TRUE(PlayerWorlds::IsWorldBought("castle"));
  EXPECT_EQ(data.playerQuests.GetWorldQuestProgress(quest.GenerateWorldId()), 0) << "not saved";
  data.playerQuests.SetWorldQuestProgress(quest, 2);
  // One change was made before the reload and one after it. The reload itself must not call the
  // listener.
  EXPECT_EQ(questChanges, 2) << "the listener is kept";
}

TEST_F(Inventory, IsSavedAndLoadedWithoutChanges) {
  const std::string text =
      R"({"resources":[{"id":9,"count":1},{"id":8,"count":-3}],"blocks":[{"id":3,"count":2}],)"
      R"("_unlockedBlock":[50],"_unlockedCraftablesByAd":[6],"_unlockedClothes":["12.Body"]})";
  auto items = Load(text);
  EXPECT_EQ(items.GetResourcesCount(8), -3);
  EXPECT_EQ(items.GetResourcesList().size(), 1) << "entries below 1 aren't listed";
  EXPECT_EQ(items.GetCraftableCount(3), 2);
  EXPECT_EQ(items.GetCraftableCount(77), 0);
  EXPECT_EQ(items.TryGetCraftableValue(77), std::nullopt);
  // Takes both pieces away, 2 - 2 = 0. They are added again further down, because the saved text
  // is compared with the original.
  items.AddCraftable(3, -2);
  EXPECT_EQ(items.TryGetCraftableValue(3), 0) << "the entry stays when nothing is left";
  EXPECT_EQ(items.GetCurrentBlocks().size(), 1);
  EXPECT_EQ(items.GetCurrentResources().size(), 2);
  items.AddCraftable(3, 2);
  EXPECT_TRUE(items.IsCraftableUnlockedByAd(6));
  EXPECT_TRUE(items.IsItemUnlocked("12.Body"));
  items.SaveToPrefs();
  EXPECT_EQ(Stored(), text);
  // When an id occurs twice, the last entry wins: 7, neither 1 nor the sum 8.
  EXPECT_EQ(Load(R"({"resources":[{"id":5,"count":1},{"id":5,"count":7}]})").GetResourcesCount(5),
            7);
}

TEST_F(Inventory, ADamagedRecordIsBackedUpAndLogged) {
  // The text breaks off in the middle of an entry. Loading still returns a usable inventory, and
  // the broken text is copied to a key of its own before the next save can overwrite it.
  auto items = Load(R"({"resources":[{"id":9,)");
  items.AddResource(1, 1);
  EXPECT_EQ(engine::Store::GetText("player.equipment.damaged"), R"({"resources":[{"id":9,)");
  EXPECT_NE(log.find(Key), std::string::npos);
  // The test never calls SaveToPrefs, so AddResource has to store the change itself.
  EXPECT_EQ(PlayerItems::LoadFromPlayerPrefs().GetResourcesCount(1), 1);
}

TEST_F(Inventory, CraftingNeedsAndUsesUpTheIngredients) {
  TestCatalogue catalogue;
  auto items = Load(R"({"resources":[{"id":10,"count":5}],"blocks":[]})");
  // A failed attempt must take nothing: the planks would suffice, but without the nail the count
  // stays at 5.
  EXPECT_FALSE(items.Craft(3)) << "the nail is missing";
  EXPECT_EQ(items.GetResourcesCount(10), 5);
  items.AddCraftable(4, 1);
  EXPECT_TRUE(items.Craft(3));
  EXPECT_FALSE(items.Craft(3)) << "the nail is used up";
  EXPECT_FALSE(items.Craft(99)) << "there is no such recipe";

  // Reads the stored record instead of the object, so it also shows that crafting saves. One chair
  // took two of the five planks and the only nail, which leaves 3 and 0. The three failed attempts
  // don't count for the quests.
  auto again = PlayerItems::LoadFromPlayerPrefs();
  EXPECT_EQ(again.GetResourcesCount(10), 3);
  EXPECT_EQ(again.GetCraftableCount(4), 0);
  EXPECT_EQ(again.GetCraftableCountByBlock(400), 1);
  EXPECT_EQ(quests.counted[QuestType::CraftAny], 1);
  EXPECT_EQ(quests.counted[QuestType::CraftOfX], 1);
}

TEST_F(Inventory, PlacingACraftedBlockRemovesItAndIsCountedInTheStatistics) {
  TestCatalogue catalogue;
  auto items = Load(R"({"blocks":[{"id":3,"count":2}]})");
  // Empties the queue first, so that the text read later holds only what placing the blocks
  // reported.
  stats.DequeueToJSON();
  items.UseCraftableBlock(400, 1);
  items.UseCraftableBlock(1, 1);  // dirt isn't counted
  EXPECT_EQ(items.GetCraftableCount(3), 1);
  auto placed = stats.DequeueToJSON();
  EXPECT_NE(placed.find("chair"), std::string::npos);
  // The first and the last occurrence are at the same position only if the word appears exactly
  // once.
  EXPECT_EQ(placed.find("chair"), placed.rfind("chair")) << "it is reported once";
}

TEST_F(Inventory, OnlyBoughtClothesCountForQuests) {
  auto items = PlayerItems::LoadFromPlayerPrefs();
  items.UnlockItemById("7", false);
  EXPECT_EQ(quests.counted[QuestType::BuyXClothes], 0);
  EXPECT_EQ(items.OnItemUnlock(BodyPart::Body, 12, false), "12.Body");
  EXPECT_EQ(items.OnItemUnlock(12, true), "12");
  // The two calls of OnItemUnlock count, with and without a body part in the id. The earlier
  // UnlockItemById doesn't.
  EXPECT_EQ(quests.counted[QuestType::BuyXClothes], 2);
  EXPECT_TRUE(PlayerItems::LoadFromPlayerPrefs().IsItemUnlocked("7")) << "stored with the others";
}

}  // namespace
