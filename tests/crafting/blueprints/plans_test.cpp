// Plans (placed, unfinished blueprints) in the whole game.
#include <fstream>

#include "crafting/blueprints/blueprint_manager.h"
#include "engine/bodies/physics.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "player/progress/progress_counter.h"
#include "ports/drops.h"
#include "tests/worlds/play.h"
#include "voxel/behaviours/voxel_events.h"
#include "voxel/store/blueprint_drawing.h"

namespace {
using namespace Play;
using Dunmarl::BlueprintData, Dunmarl::Engine, Dunmarl::Index;
constexpr int Stone = 5, Planks = 102, Ghost = 1118, ItemId = 16;

// Tests place plans directly through the manager, without the placement screen. Place therefore
// takes no item from the inventory, and a refund shows up as one item more than before.
struct PlacedBlueprints : GameTest {
  PlacedBlueprints() {
    Do("go 0 90 -9");
    Cell(0, 80, 0);
    Cell(40, 80, 0);
  }

  /// Registers a blueprint that is filled with one kind of block.
  void Make(const std::string& name, int width, int height, int depth, int block) {
    // The map keeps the blueprint alive. One test clears it to make the blueprints unavailable, so
    // a blueprint must stay in it for as long as its plan is needed.
    auto& data = made[name] = std::make_shared<BlueprintData>(width, height, depth);
    std::ranges::fill(data->voxelsArray, block);
    engine::Resources::AddToCache(typeid(BlueprintData), "Blueprints/" + name, data);
  }
  bool Place(const std::string& name, engine::vec3 middle, int rotation = 0) {
    PlacedBlueprintData data;
    data.dataName = name;
    // The position is the middle of the building. A height of 3 at y = 81 fills the layers 80 to
    // 82, and a height of 6 at y = 83 fills 80 to 85.
    data.position = middle;
    data.rotation = rotation;
    data.craftableId = ItemId;
    return plans.RegisterBlueprint(data);
  }
  /// Builds the highlighted block again and again until the plan is finished. Returns the number of
  /// blocks.
  int BuildAll(const PlacedBlueprint& plan) {
    int blocks = 0;
    const std::size_t before = plans.placedBlueprints().size();
    // A finished plan leaves the list, so the size is checked before the plan is used again. The
    // limit of 10000 ends the loop if a plan never finishes.
    while (plans.placedBlueprints().size() == before && blocks < 10000) {
      const auto* next = plan.FindNext({0, 80, 0});
      if (!next || !plans.FillVoxelInPosition(next->position)) break;
      ++blocks;
    }
    return blocks;
  }
  // at() throws when there is no plan. When there are several, this is the oldest one.
  const PlacedBlueprint& Only() { return *plans.placedBlueprints().at(0); }
  static int Finished() {
    return ProgressCounter::get()->GetCountFor(Countables::BLUEPRINTS_FINISHED);
  }

  std::map<std::string, std::shared_ptr<BlueprintData>> made;
  BlueprintManager& plans = Manager::Get<BlueprintManager>();
};

TEST_F(PlacedBlueprints, ABuildingInTheWorldCanBeSavedAsABlueprint) {
  // There is nothing but air at this place, so there is no building to draw.
  EXPECT_ANY_THROW(Do("draw-plan 5 95 5 Nothing"));
  Index corner{-30, 84, 4};
  for (const char* name : {"Cottage", "Lighthouse"}) {
    const auto original = Dunmarl::BlueprintDataFiles::ReadDataFromResources(name);
    Index wall, ground;  // a block of the building, and a cell beside its floor
    // Later cells overwrite earlier ones, so the last match of each kind remains. The ground cell
    // is one that the blueprint leaves empty in its lowest layer.
    original->ForEachVoxel([&](int block, int x, int y, int z) {
      if (block)
        wall = corner + Index{x, y, z};
      else if (y == 0)
        ground = corner + Index{x, y, z};
    });
    // A stone in an empty cell of the blueprint must survive the building command. It is removed
    // again before drawing so that it can't become part of the copy.
    Put(ground.x, ground.y, ground.z, Stone);
    Do(engine::Join("build ", corner.x, " ", corner.y, " ", corner.z, " ", name));
    EXPECT_EQ(Cell(ground.x, ground.y, ground.z), Stone) << "the building stands in a hole";
    Put(ground.x, ground.y, ground.z, 0);
    Pass(0.5);
    // The command returns the path of the file it wrote, which is read back and compared with the
    // original.
    std::ifstream file(Do(engine::Join("draw-plan ", wall.x, " ", wall.y, " ", wall.z, " Copy")));
    const BlueprintData drawn = Dunmarl::BlueprintDrawing::Read(file);
    EXPECT_EQ(drawn.GetBlockCount(), original->GetBlockCount());
    EXPECT_EQ(drawn.voxelsArray, original->voxelsArray);
    EXPECT_EQ(drawn.rotationsArray, original->rotationsArray);
    // The second building stands 40 cells further along x, so the two can't be drawn as one.
    corner.x += 40;
  }
}

TEST_F(PlacedBlueprints, APlanIsBuiltBlockByBlockFromTheGroundUp) {
  Make("Box", 3, 3, 4, Stone);
  Put(5, 81, 5, Planks);  // an obstacle, such as a tree
  // One quarter turn swaps width and depth, so 3 by 3 by 4 becomes 4 by 3 by 3.
  ASSERT_TRUE(Place("Box", {5, 81, 5}, 1));
  EXPECT_EQ(Cell(5, 81, 5), 0) << "the site is cleared";
  EXPECT_EQ(Cell(5, 80, 5), Ghost);
  EXPECT_EQ(Only().bounds.size, engine::vec3(4, 3, 3)) << "the plan was rotated";

  const Index first = Only().FindNext({5, 80, 5})->position;
  EXPECT_EQ(first.y, 80);
  EXPECT_TRUE(plans.FillVoxelInPosition(first));
  EXPECT_FALSE(plans.FillVoxelInPosition(first)) << "the block is already built";
  EXPECT_EQ(Cell(first.x, first.y, first.z), Stone);
  // At first only the floor shows preview blocks. Building a block reveals those near it, here the
  // one two cells above.
  EXPECT_EQ(Cell(first.x, first.y + 2, first.z), Ghost) << "two steps around it are shown";

  // The box has 3 * 3 * 4 = 36 blocks, and one of them has been built above.
  EXPECT_EQ(BuildAll(Only()), 35);
  EXPECT_TRUE(plans.placedBlueprints().empty());
  EXPECT_EQ(Finished(), 1);
}

TEST_F(PlacedBlueprints, OnlyTheFloorOfAPlanIsSolid) {
  Make("Box", 5, 3, 5, Stone);
  ASSERT_TRUE(Place("Box", {5, 81, 5}));
  // This is a corner of the floor, because a width of 5 around x = 5 covers 3 to 7. The preview
  // block at (4, 81, 3) is two steps away from it, one along x and one up.
  plans.FillVoxelInPosition({3, 80, 3});
  ASSERT_EQ(Cell(4, 81, 3), Ghost);
  // The ray falls through the preview block at y = 81 and must stop at the top of the floor, at
  // 80.5.
  auto hit = engine::Physics::Ray({4, 85, 3}, {0, -1, 0}, 9,
                                  {engine::Layer::RaycastDefault, engine::Triggers::Ignored});
  ASSERT_TRUE(hit);
  EXPECT_NEAR(hit->point.y, 80.5f, 0.01f);
}

TEST_F(PlacedBlueprints, PlacingAndDeletingAPlanChangesNoBlockOutsideIt) {
  // Even sizes have no middle cell, so the covered cells may differ between rotations. The test
  // reads the bounds from the plan instead of assuming them.
  Make("Even", 4, 2, 4, Stone);
  for (int x = 2; x <= 7; ++x)
    for (int z = 2; z <= 7; ++z)
      for (int y = 79; y <= 82; ++y) Put(x, y, z, Planks);
  for (int rotation = 0; rotation < 4; ++rotation) {
    ASSERT_TRUE(Place("Even", {5, 81, 5}, rotation));
    // The pair copies both corners, since the plan is gone after the next line. Any cell of a plan
    // is enough to delete it.
    const auto [low, high] = std::pair(Only().low, Only().high);
    plans.DeleteBlueprint(low);
    int planks = 0;
    for (int x = 2; x <= 7; ++x)
      for (int z = 2; z <= 7; ++z)
        for (int y = 79; y <= 82; ++y) {
          const bool inside =
              x >= low.x && x <= high.x && y >= low.y && y <= high.y && z >= low.z && z <= high.z;
          if (!inside) planks += Cell(x, y, z) == Planks;
          // The cleared cells are filled again so that the next rotation starts from a complete
          // block of planks.
          if (inside) Put(x, y, z, Planks);
        }
    // Of the 144 planks, the 32 cells of the plan are left out, so 112 must be untouched.
    EXPECT_EQ(planks, 6 * 6 * 4 - 4 * 2 * 4) << rotation;
  }
}

TEST_F(PlacedBlueprints, OverlappingPlansCanBothBeFinished) {
  Make("First", 5, 3, 5, Stone);
  Make("Second", 5, 3, 5, Planks);
  ASSERT_TRUE(Place("First", {5, 81, 5}));
  // The first plan covers x from 3 to 7 and the second 6 to 10, so they share two columns, which
  // are 2 * 3 * 5 = 30 cells.
  ASSERT_TRUE(Place("Second", {8, 81, 5}));
  EXPECT_EQ(plans.GetRealVoxel({6, 80, 5}), Planks) << "the newer one has what both need";
  EXPECT_EQ(plans.GetRealVoxel({5, 80, 5}), Stone);
  EXPECT_EQ(BuildAll(*plans.placedBlueprints()[1]), 75);
  // The 30 shared cells already hold the planks of the newer plan and count as done for the older
  // one, which leaves 45 blocks to build.
  EXPECT_EQ(BuildAll(*plans.placedBlueprints()[0]), 75 - 2 * 3 * 5);
  EXPECT_EQ(Cell(6, 80, 5), Planks);
  EXPECT_EQ(Finished(), 2);

  ASSERT_TRUE(Place("First", {5, 81, 15}));
  ASSERT_TRUE(Place("Second", {8, 81, 15}));
  // Only the second plan reaches x = 9, so this cell selects it without doubt.
  plans.DeleteBlueprint({9, 80, 15});
  EXPECT_EQ(BuildAll(Only()), 75) << "it gets the overlapping cells back";
}

TEST_F(PlacedBlueprints, APlanCoveredByANewOneIsRefunded) {
  Make("Box", 3, 3, 3, Stone);
  const int before = PlayerData::get().playerItems.GetCraftableCount(ItemId);
  ASSERT_TRUE(Place("Box", {5, 81, 5}));
  // A cube covers the same cells after a quarter turn. Nothing of the older plan remains to be
  // built, so it is removed and its item returned.
  ASSERT_TRUE(Place("Box", {5, 81, 5}, 1));
  EXPECT_EQ(plans.placedBlueprints().size(), 1u);
  EXPECT_EQ(PlayerData::get().playerItems.GetCraftableCount(ItemId), before + 1);
  EXPECT_EQ(BuildAll(Only()), 27);
}

TEST_F(PlacedBlueprints, InstantFillBuildsThePlanAndCountsOneFinishedBuilding) {
  Make("Box", 5, 6, 5, Stone);
  ASSERT_TRUE(Place("Box", {5, 83, 5}));
  plans.InstantFillAllBlueprint(Only());
  Pass(1.5);
  // Asking again halfway must neither restart the work nor count the building twice. The remaining
  // half is done within the next 2 seconds.
  plans.InstantFillAllBlueprint(Only());
  EXPECT_NEAR(Only().progress(), 0.5f, 0.1f);
  EXPECT_EQ(Cell(5, 85, 5), 0) << "it grows from the ground up";
  Pass(2);
  EXPECT_TRUE(plans.placedBlueprints().empty());
  EXPECT_EQ(Cell(5, 85, 5), Stone);
  EXPECT_EQ(Finished(), 1);
}

TEST_F(PlacedBlueprints, InstantFillMovesThePlayerOutOfTheWay) {
  constexpr int Chair = 400;
  // Both a full block and a piece of furniture are tried, at separate places, because the player
  // has to leave the cells of either.
  for (int block : {Stone, Chair}) {
    SCOPED_TRACE(block);
    const engine::vec3 middle(block == Stone ? 5 : 15, 81, 5);
    const std::string name = block == Stone ? "Box" : "Chairs";
    Make(name, 3, 4, 3, block);
    ASSERT_TRUE(Place(name, middle));
    // The bounds are copied because the plan no longer exists when they are checked.
    const engine::Bounds box = Only().bounds;
    Do(engine::Join("go ", middle.x, " 81 5"));
    plans.InstantFillAllBlueprint(Only());
    Pass(4);
    EXPECT_TRUE(plans.placedBlueprints().empty());
    EXPECT_FALSE(Player::get()->StandsIn(box));
    // The player is moved just out of the building and not to some distant place.
    EXPECT_LT(glm::distance(engine::FindTagged("Player")->Position(), box.center), 5);
  }
}

TEST_F(PlacedBlueprints, DeletingAPlanStopsItsInstantFill) {
  Make("Box", 5, 6, 5, Stone);
  ASSERT_TRUE(Place("Box", {5, 83, 5}));
  plans.InstantFillAllBlueprint(Only());
  Pass(1);
  plans.DeleteBlueprint(Only().low);
  Pass(3);
  // The layers that were filled during the first second are removed along with the rest of the
  // plan.
  for (int y = 80; y < 86; ++y) EXPECT_EQ(Cell(5, y, 5), 0);
  EXPECT_EQ(Finished(), 0);
}

TEST_F(PlacedBlueprints, APlanStaysInItsWorldAndResumesItsInstantFill) {
  Make("Box", 3, 3, 3, Stone);
  const std::string home = Worlds().GetCurrentWorld().uniqueId;
  const std::string other = Worlds().AddNewUserWorld("Other");
  ASSERT_TRUE(Place("Box", {5, 81, 5}));
  plans.InstantFillAllBlueprint(Only());
  Pass(0.5);
  const float before = Only().progress();
  Put(5, 82, 5, Planks);  // a block that isn't part of the plan
  Enter(other);
  Do("go 0 90 -9");
  // The manager lists the plans of the current world alone, so this one disappears from the list
  // without being deleted.
  EXPECT_TRUE(plans.placedBlueprints().empty());
  Pass(4);
  EXPECT_EQ(Cell(5, 80, 5), 0) << "it is not built in another world";
  EXPECT_EQ(Finished(), 0);

  Enter(home);
  Do("go 0 90 -9");
  EXPECT_NE(Cell(5, 82, 5), 0);
  Pass(0.1);
  // The blocks built before the player left still count after the return.
  EXPECT_GE(Only().progress(), before);
  Pass(4);
  EXPECT_TRUE(plans.placedBlueprints().empty()) << "the paid instant fill continues";
  EXPECT_EQ(Finished(), 1);
}

TEST_F(PlacedBlueprints, InstantFillWaitsUntilThePlansChunksAreLoaded) {
  Make("Box", 3, 3, 3, Stone);
  ASSERT_TRUE(Place("Box", {5, 81, 5}));
  plans.InstantFillAllBlueprint(Only());
  Do("go 500 90 500");
  // The wait is longer than a box of this size needs, so only the distance can keep the plan
  // unfinished.
  Pass(6);
  ASSERT_EQ(plans.placedBlueprints().size(), 1u)
      << "the plan isn't finished while its chunks aren't loaded";
  Do("go 0 90 -9");
  Cell(5, 80, 5);
  Pass(4);
  EXPECT_TRUE(plans.placedBlueprints().empty());
  EXPECT_EQ(Cell(5, 82, 5), Stone);
}

TEST_F(PlacedBlueprints, ReloadingChunksShowsTheSamePreviewBlocksOfAPlanAsBefore) {
  Make("Box", 5, 5, 5, Stone);
  ASSERT_TRUE(Place("Box", {0, 80, 0}));  // the plan lies in several chunks
  ASSERT_EQ(Cell(0, 78, 0), Ghost);
  // The top layer is too far from the floor to be previewed yet. If reloading showed the whole
  // plan, the same check at the end would fail.
  ASSERT_EQ(Cell(0, 82, 0), 0);
  Do("go 500 90 500");
  Pass(3);
  Do("go 0 90 -9");
  Pass(3);
  EXPECT_EQ(Cell(0, 78, 0), Ghost);
  EXPECT_EQ(Cell(0, 82, 0), 0);
}

TEST_F(PlacedBlueprints, APlanIsKeptWhileItsBlueprintFileIsMissing) {
  EXPECT_FALSE(Place("Nowhere", {5, 81, 5}));
  EXPECT_NE(log.find("Nowhere"), log.npos);

  const std::string home = Worlds().GetCurrentWorld().uniqueId;
  const std::string other = Worlds().AddNewUserWorld("Other");
  Make("Box", 3, 3, 3, Stone);
  ASSERT_TRUE(Place("Box", {5, 81, 5}));
  Enter(other);
  // This drops the last blueprint held by the test, so the plan can't be restored on the return to
  // its world.
  made.clear();
  Enter(home);
  EXPECT_TRUE(plans.placedBlueprints().empty());
  Make("Hut", 3, 3, 3, Stone);
  // Placing another plan changes the stored plans of this world while "Box" is unavailable. The
  // entry of "Box" must survive that.
  ASSERT_TRUE(Place("Hut", {15, 81, 5}));
  Enter(other);
  Make("Box", 3, 3, 3, Stone);
  Enter(home);
  EXPECT_EQ(plans.placedBlueprints().size(), 2u) << "the plan returns with its blueprint";
}

/// Records the blocks that drop something when they are destroyed.
struct RecordedDrops : Dunmarl::Drops {
  std::vector<int> blocks;
  void Spawn(std::uint16_t block, engine::vec3) override { blocks.push_back(block); }
};

TEST_F(PlacedBlueprints, DeletingAPlanRefundsItsItemAndRestoresTheGround) {
  Make("Box", 3, 4, 3, Stone);
  auto& items = PlayerData::get().playerItems;
  const int before = items.GetCraftableCount(ItemId);
  Do("go 20 40 50");
  // The search goes down from the air to the first filled cell, which is the natural surface.
  Index floor{20, 60, 60};
  while (Cell(floor.x, floor.y, floor.z) == 0) --floor.y;
  const int natural = Cell(floor.x, floor.y, floor.z);
  // A height of 4 around floor + 2 covers floor to floor + 3, so the plan replaces the surface
  // block itself.
  ASSERT_TRUE(Place("Box", (floor + Index(0, 2, 0)).ToVector3()));
  plans.InstantFillAllBlueprint(Only());
  Pass(1.5);
  // This cell is in the top layer of the plan. The stone that the instant fill has built drops
  // nothing, as the item is returned instead.
  Put(floor.x, floor.y + 3, floor.z, Planks);
  RecordedDrops drops;
  plans.DeleteBlueprint(floor);
  EXPECT_EQ(drops.blocks, std::vector<int>{Planks}) << "the player's own block alone";
  EXPECT_EQ(items.GetCraftableCount(ItemId), before + 1);
  EXPECT_EQ(Cell(floor.x, floor.y, floor.z), natural);
  EXPECT_EQ(Cell(floor.x, floor.y + 1, floor.z), 0);
}

TEST_F(PlacedBlueprints, FurnitureDropsOnlyFromAFinishedBuilding) {
  constexpr int Barrel = 421, Door = 370, Lamp = 1279, SwitchedLamp = 1280;
  int z = 0;
  for (int furniture : {Barrel, Door, Lamp}) {
    const Index cell{5, 80, z += 4};
    // The shed has two cells, so building one of them leaves the plan unfinished.
    Make("Shed", 2, 1, 1, furniture);
    ASSERT_TRUE(Place("Shed", cell.ToVector3()));
    RecordedDrops drops;
    ASSERT_TRUE(plans.FillVoxelInPosition(cell));
    // A lamp that was switched has another id, but it must still be recognised as a block of the
    // plan.
    if (furniture == Lamp) Put(cell.x, cell.y, cell.z, SwitchedLamp);
    Dunmarl::Voxel::DestroyBlock(CellAt(cell));
    EXPECT_TRUE(drops.blocks.empty()) << furniture << " can be built again for free";

    plans.InstantFillAllBlueprint(Only());
    Pass(4);
    ASSERT_TRUE(plans.placedBlueprints().empty());
    Dunmarl::Voxel::DestroyBlock(CellAt(cell));
    EXPECT_EQ(drops.blocks, std::vector{furniture});
  }
}

TEST_F(PlacedBlueprints, FurnitureInTheWayOfAPlanDrops) {
  constexpr int Barrel = 421;
  Make("Pole", 1, 2, 1, Stone);
  for (int z : {4, 8}) {
    ASSERT_TRUE(Place("Pole", {5, 81, z}));
    Put(5, 81, z, Barrel);
    RecordedDrops drops;
    // For z = 4 building the floor lets the preview push the barrel out, for z = 8 the instant
    // fill does. FindAt is needed because the first pole is still unfinished and would be returned
    // by Only.
    z == 4 ? void(plans.FillVoxelInPosition({5, 80, z}))
           : plans.InstantFillAllBlueprint(*plans.FindAt({5, 80, z}));
    Pass(4);
    EXPECT_EQ(Cell(5, 81, z), z == 4 ? Ghost : Stone);
    EXPECT_EQ(drops.blocks, std::vector{Barrel});
  }
}

TEST_F(PlacedBlueprints, ABedRotatedOutOfAnUnfinishedPlanDropsNothing) {
  constexpr int Bed = 407, FarHalf = 406;
  auto isBed = [](int block) { return block == Bed || block == FarHalf; };
  Make("Dormitory", 7, 1, 1, Bed);
  for (int turns : {2, 3}) {
    Index half{5, 80, turns * 5};
    Cell(half.x, half.y, half.z);
    ASSERT_TRUE(Place("Dormitory", half.ToVector3()));
    ASSERT_TRUE(plans.FillVoxelInPosition(half));
    // After each turn the search continues from the other half. The next rotation then uses that
    // one as its centre, and the bed wanders away from the cell where it was built.
    for (int turn = 0; turn < turns; ++turn) {  // rotates the bed around each of its halves in turn
      Dunmarl::VoxelEventsInstancesCache::GetInstanceForVoxelId(CellAt(half).GetVoxel())
          ->OnBlockRotate(CellAt(half));
      for (Index step : {Index(1, 0, 0), Index(-1, 0, 0), Index(0, 0, 1), Index(0, 0, -1)})
        if (isBed(CellAt(half + step).GetVoxel())) {
          // The loop must end here, because the other steps would otherwise be taken from the new
          // half.
          half = half + step;
          break;
        }
    }
    ASSERT_TRUE(isBed(CellAt(half).GetVoxel()));
    RecordedDrops drops;
    Dunmarl::Voxel::DestroyBlock(CellAt(half));
    EXPECT_TRUE(std::ranges::none_of(drops.blocks, isBed)) << turns;
  }
}

}  // namespace
