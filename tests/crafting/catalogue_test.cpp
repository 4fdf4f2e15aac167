// Recipes and resources: the files, their ids, and what a block gives when it is destroyed.
#include <fstream>
#include <sstream>

#include "crafting/crafting_manager.h"
#include "framework/game_setup.h"
#include "play/gameplay_state.h"
#include "player/inventory/player_data.h"
#include "ports/quests.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"
#include "voxel/behaviours/spawn_template.h"

namespace {
using Dunmarl::Engine, Dunmarl::Voxel;

struct Catalogue : EngineTest {
  Catalogue() { engine::Resources::MountContent(); }
};

/// Saved inventories contain these ids. For a new recipe or resource, add a line to ids.txt; never
/// change an existing line.
TEST_F(Catalogue, RecipeAndResourceIdsNeverChange) {
  std::ostringstream ids;
  // This list is read before the editions are mounted, as they can hide recipes of the main game.
  const CraftableList common;  // with the main game's recipes; editions leave some out
  for (const auto* recipe : common.craftableList())
    ids << recipe->id << ' ' << recipe->name << '\n';
  for (const char* edition : {"army", "pirates"})
    for (const auto& folder : EditionFolders(edition)) engine::Resources::Mount(folder);
  CraftableList all;
  for (const auto* resource : all.resourcesList())
    ids << "resource " << resource->id << ' ' << resource->name << '\n';
  for (const std::string side : {"Factions/sunrise", "Factions/sunset"}) {
    // The second side is added to the same list, so recipes are written repeatedly. The sets below
    // remove the duplicates and make the order irrelevant.
    all.AddCraftableList(side);
    for (const auto* recipe : all.craftableList()) ids << recipe->id << ' ' << recipe->name << '\n';
  }

  std::set<std::string> now, known;
  // The stream is an rvalue reference so that temporary streams can be passed directly.
  auto read = [](std::istream&& lines, std::set<std::string>& into) {
    for (std::string line; std::getline(lines, line);) into.insert(line);
  };
  read(std::istringstream(ids.str()), now);
  read(std::ifstream(TestFolder + "/crafting/ids.txt"), known);
  // A file that can't be opened yields an empty set, and this stops the test with one clear
  // failure instead of one for each recipe.
  ASSERT_FALSE(known.empty());
  // Both directions are needed. The first finds ids that were changed or removed, the second finds
  // new ones that nobody has recorded.
  for (const auto& line : known) EXPECT_TRUE(now.contains(line)) << "moved or gone: " << line;
  for (const auto& line : now) EXPECT_TRUE(known.contains(line)) << "not in ids.txt: " << line;
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

struct TestCatalogue : Catalogue {
  // The small recipe files mounted here give the tests known ids and amounts that don't depend on
  // the real catalogue.
  TestCatalogue() { engine::Resources::Mount(TestFolder + "/crafting/content"); }
};

TEST_F(TestCatalogue, RecipeIdsCountFromFirstIdAndIngredientsAreFoundByName) {
  const CraftableList all("strange-recipes", "strange-resources");
  std::vector<int> ids;
  for (const auto* recipe : all.craftableList()) ids.push_back(recipe->id);
  EXPECT_EQ(ids, (std::vector{1, 3, 5, 6, 7})) << "4 is a gap";
  // An unused id gives null, and 3 gives the raft although it is second in the list. The lookup
  // goes by id and not by position.
  EXPECT_EQ(all.GetCraftable(4), nullptr);
  const Craftable& raft = *all.GetCraftable(3);
  EXPECT_EQ(raft.name, "Raft");
  EXPECT_EQ(raft.recipeCategory, Craftable::RecipeCategory::FURNITURE);
  ASSERT_EQ(raft.requiredResourcesToCraft.size(), 1u);
  // The files name the ingredients, and the loaded recipe holds their ids: two of resource 8 and
  // the craftable 5.
  EXPECT_EQ(raft.requiredResourcesToCraft[0].id, 8);
  EXPECT_EQ(raft.requiredResourcesToCraft[0].count, 2);
  ASSERT_EQ(raft.requiredCraftableToCraft.size(), 1u);
  EXPECT_EQ(raft.requiredCraftableToCraft[0].id, 5);
  EXPECT_TRUE(all.GetCraftable(5)->isQuestOnList(6));
}

// The tests place blocks at y = 42 on a stone platform of 5 by 7 cells. The player starts at z =
// 0, beside the platform, which begins at z = 3.
struct Crafting : Play::GameTest {
  Crafting() {
    engine::FindTagged("Player")->SetPosition({0, 60, 0});  // above the terrain
    for (int x = -2; x <= 2; ++x)
      for (int z = 3; z <= 9; ++z) Play::Put(x, 41, z, 5);
  }
  CraftingManager& crafting = Play::Manager::Get<CraftingManager>();
  PlayerItems& items = PlayerData::get().playerItems;
  /// Returns how many pickups lie in the world, without those that it has from the beginning.
  std::size_t PickupCount() const {
    // The result is unsigned, so it is meaningful only while none of the initial pickups has been
    // removed.
    return engine::FindFirst<Pickups>()->Count() - initialPickups_;
  }
  // The initialiser runs before the body of the constructor and so counts the pickups before a
  // test can add one.
  const std::size_t initialPickups_ = engine::FindFirst<Pickups>()->Count();
};

TEST_F(Crafting, RecipeStatusDependsOnInventoryAndQuests) {
  struct : Quests {
    bool passed = false;
    // A recipe without quests is always passed. The others follow the flag, which the test
    // switches.
    bool IsQuestPassed(const std::vector<int>& ids) override { return ids.empty() || passed; }
  } quests;
  engine::Resources::Mount(TestFolder + "/crafting/content");
  const CraftableList all("strange-recipes", "strange-resources");
  using Status = CraftableStatus;
  const Craftable& oar = *all.GetCraftable(5);
  // The missing quest decides before the resources do, since the player already has enough of
  // them.
  EXPECT_EQ(oar.status(), Status::Locked);
  quests.passed = true;
  EXPECT_EQ(oar.status(), Status::Craftable) << "a new player has two of resource 8";
  // This takes away both pieces, so the recipe is unlocked but can't be paid for.
  items.AddResource(8, -2);
  EXPECT_EQ(oar.status(), Status::NoResources);
  quests.passed = false;
  // The quests no longer count as passed here. The status is still NoResources and not Locked, so
  // the unlocking by an ad alone is enough.
  items.OnCraftableUnlockByAd(5, true);
  EXPECT_EQ(oar.status(), Status::NoResources);
  engine::Store::Set("overrideschematicsadsnumber", 1);
  EXPECT_NE(all.GetCraftable(3)->status(), Status::Locked);

  const Craftable &small = *all.GetCraftable(6), &large = *all.GetCraftable(7);
  EXPECT_EQ(large.status(), Status::Craftable);
  items.AddCraftable(6, 1);
  items.AddCraftable(7, 1);
  // Owning one of each leaves the small recipe craftable, while the large one has reached its
  // limit.
  EXPECT_EQ(small.status(), Status::Craftable);
  EXPECT_EQ(large.status(), Status::FullyUpgraded);
}

TEST_F(Crafting, EveryCraftedBlockCanBePlacedAndCollectedAgain) {
  int count = 0;
  for (const Craftable* recipe : crafting.GetCraftableList()) {
    if (recipe->craftableType != Craftable::type::Block) continue;
    SCOPED_TRACE(recipe->name);
    // Trains are counted too, although they are skipped further down.
    ++count;
    EXPECT_TRUE(recipe->GetGraphic());
    EXPECT_FALSE(recipe->requiredResourcesToCraft.empty() &&
                 recipe->requiredCraftableToCraft.empty());
    // Trains are put onto rails.
    if (Engine::GetVoxelTemplate(recipe->blockId).Get<Dunmarl::SpawnTemplate>()) continue;
    const auto cell = Engine::PositionToVoxelInfo(0, 42, 6);
    const bool isBoat = Engine::GetVoxelType(recipe->blockId).isPlacingInWater;
    // This fills the whole layer above the platform, with water before a boat is placed and with
    // air afterwards.
    auto fillWith = [&](int block) {
      for (int x = -2; x <= 2; ++x)
        for (int z = 3; z <= 9; ++z) Play::Put(x, 42, z, block);
    };
    if (isBoat) fillWith(Engine::usefulIDs.waterBlockID);
    ASSERT_TRUE(Voxel::PlaceBlock(cell, static_cast<std::uint16_t>(recipe->blockId)));
    // A vehicle leaves its cell empty, but a boat leaves water in it, so the cell alone doesn't
    // reveal a boat.
    if (cell.GetVoxel() == 0 || isBoat) {  // the block became a vehicle
      auto* vehicle = engine::FindFirst<VehicleController>();
      ASSERT_TRUE(vehicle);
      PlayerItems& items = PlayerData::get().playerItems;
      const int before = items.GetCraftableCount(recipe->id);
      // Digging a vehicle puts it straight into the inventory and removes it from the world. The
      // next check searches again instead of using the old pointer.
      vehicle->OnDig();
      EXPECT_EQ(items.GetCraftableCount(recipe->id), before + 1);
      EXPECT_FALSE(engine::FindFirst<VehicleController>());
      if (isBoat) fillWith(0);
      continue;
    }
    ASSERT_TRUE(crafting.GetCraftableFromBlock(cell.GetVoxel()));
    // The placed block must lead back to the very recipe that made it, or the player would collect
    // a different item.
    EXPECT_EQ(crafting.GetCraftableFromBlock(cell.GetVoxel()), recipe);
    const std::size_t before = PickupCount();
    Voxel::DestroyBlock(cell);
    EXPECT_EQ(PickupCount(), before + 1);
    // The cell must be empty again because the next recipe uses it too.
    EXPECT_EQ(cell.GetVoxel(), 0);
  }
  // Without a minimum, the test would also pass if the list were empty or held no blocks.
  EXPECT_GE(count, 100);
  EXPECT_EQ(log.find("doesn't exist"), std::string::npos) << log;
}

TEST_F(Crafting, ABlockDropsAtMostOneResourceByItsProbabilities) {
  engine::Resources::Mount(TestFolder + "/crafting/content");
  CraftableList all("strange-recipes", "strange-resources");
  all.Init();
  constexpr int Sand = 101, Planks = 102, Draws = 20000;
  std::map<int, int> drops;
  for (int i = 0; i < Draws; ++i) ++drops[all.GetResourceToSpawn(Sand)];
  // Of 20000 draws, about 4000 should give resource 8, 6000 resource 2 and 10000 nothing, which is
  // -1. The standard deviation is at most about 71, so chance practically never exceeds the
  // tolerance of 400.
  EXPECT_NEAR(drops[8], 0.2 * Draws, 400);
  EXPECT_NEAR(drops[2], 0.3 * Draws, 400);
  EXPECT_NEAR(drops[-1], 0.5 * Draws, 400);
  EXPECT_EQ(all.GetResourceToSpawn(Planks), 8);
  EXPECT_EQ(all.GetResourceToSpawn(0), -1);
}

TEST_F(Crafting, PickupsOfOneResourceShareANotification) {
  auto& screen = *engine::FindFirst<States::GameplayState>();
  // Even numbers give resource 7 and odd ones resource 8, so each is gathered 15 times in turn.
  // The first notice must add up its 15 although the other resource comes in between.
  for (int i = 0; i < 30; ++i) screen.OnResourceGathered(i % 2 ? 8 : 7);
  const auto& notice = *engine::FindFirst<ResourceGatheredAnimator>();
  EXPECT_EQ(notice.count->text, "+15");
  EXPECT_EQ(notice.image->sprite, crafting.GetResourceImage(7));
  // The second resource waits until the first notice has ended. After another 0.7 seconds nothing
  // is left to show.
  Play::Pass(0.7);
  EXPECT_EQ(notice.image->sprite, crafting.GetResourceImage(8));
  Play::Pass(0.7);
  EXPECT_FALSE(notice.showing());
}

/// Both halves are placed and destroyed together, in a direction that has room.
TEST_F(Crafting, ABedOccupiesTwoCells) {
  const auto bed = static_cast<std::uint16_t>(crafting.GetCraftable(85)->blockId);
  const auto at = [](int x, int z) { return Engine::PositionToVoxelInfo(x, 42, z); };
  const std::array around{at(1, 6), at(-1, 6), at(0, 7), at(0, 5)};
  auto isFilled = [](const auto& cell) { return cell.GetVoxel() != 0; };
  ASSERT_TRUE(Voxel::PlaceBlock(at(0, 6), bed));
  // Exactly one neighbour is filled, whichever direction the game has chosen. The test then
  // searches for that half instead of assuming where it is.
  ASSERT_EQ(std::ranges::count_if(around, isFilled), 1);
  const auto far = *std::ranges::find_if(around, isFilled);
  EXPECT_EQ(crafting.GetCraftableFromBlock(far.GetVoxel())->blockId, bed);
  // Destroying the far half must also remove the near one, and both together give a single pickup.
  Voxel::DestroyBlock(far);
  EXPECT_EQ(at(0, 6).GetVoxel(), 0);
  EXPECT_EQ(PickupCount(), 1u) << "one bed";

  for (const auto& cell : around) cell.SetVoxel(5, true);
  EXPECT_FALSE(Voxel::PlaceBlock(at(0, 6), bed)) << "no room";
  // A refused bed must not leave its first half behind.
  EXPECT_EQ(at(0, 6).GetVoxel(), 0);
  // Only one side is open now, so the bed has to turn towards it.
  at(1, 6).SetVoxel(0, true);
  EXPECT_TRUE(Voxel::PlaceBlock(at(0, 6), bed));
  EXPECT_NE(at(1, 6).GetVoxel(), 0);
}

TEST_F(Crafting, ACraftedVehicleCanBeDroppedAsAPickup) {
  const Craftable& yacht =
      **std::ranges::find(crafting.GetCraftableList(), "Yacht", &Craftable::name);
  Play::Put(0, 80, 0, 5);
  crafting.SpawnCustomCraftable({0, 82, 0}, yacht);
  int found = 0;
  engine::FindFirst<Pickups>()->ForEach(
      [&](const Pickup& pickup, engine::vec3) { found += pickup.picture == yacht.sprite; });
  EXPECT_EQ(found, 1);
  // Going to the pickup collects it, and the yacht must then be in the inventory.
  Play::Do("go 0 82 0");
  Play::Pass(2);
  EXPECT_EQ(PlayerData::get().playerItems.GetCraftableCount(yacht.id), 1);
}

TEST_F(Crafting, TheDeveloperButtonUnlocksAllRecipes) {
  engine::Object& panel = *engine::Instantiate("widgets/dev-panel");
  auto buttons = panel.GetAllInChildren<engine::Button>();
  auto label = [](engine::Button* button) {
    return button->Owner().GetInChildren<engine::Text>()->text;
  };
  // The label function serves as a projection, so the buttons are compared by the text on them.
  const auto unlock = std::ranges::find(buttons, "Unlock crafting", label);
  // The iterator is used right below, so the test has to stop here if there is no such button.
  ASSERT_NE(unlock, buttons.end());
  (*unlock)->Click();
  EXPECT_EQ(label(*unlock), "Unlocked");
  for (const Craftable* recipe : crafting.GetCraftableList())
    EXPECT_TRUE(recipe->IsQuestPassed() && recipe->HaveEnoughResources()) << recipe->name;
  EXPECT_EQ(Play::Do("have Bench"), "99");
}

}  // namespace
