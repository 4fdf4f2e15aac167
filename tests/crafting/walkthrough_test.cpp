// A new player gathers resources, crafts items and builds a house, and restarts the game in
// between.
#include "crafting/crafting_manager.h"
#include "crafting/panels/crafting_fragment.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "tests/crafting/hands.h"

namespace {
using namespace Play;
using Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

// Plays on a floor at a known place, so the tests can name exact cells. Gather fills the
// inventory, Craft turns resources into a held item, and Build places a plan's blocks. The helpers
// aim with LookAt and press at once, because the next frame resets the camera.
struct CraftingWalkthrough : GameTest {
  static constexpr int Ground = 79;

  /// Makes a flat grass floor in the air, away from the terrain.
  CraftingWalkthrough() {
    Do("go 0 81 0");
    // Covers 13 by 13 cells around the origin, which leaves room for the dug blocks at z = 3 and
    // the furniture at z = 5.
    for (int x = -6; x <= 6; ++x)
      for (int z = -6; z <= 6; ++z) Put(x, Ground, z, Block("Grass"));
    Pass(0.1);
  }

  static int Block(const std::string& name) {
    // The table of blocks can have empty entries, so each is checked before its name is read.
    for (const auto& block : Engine::Blocks)
      if (block && block->VName == name) return block->index;
    throw std::runtime_error("no block " + name);
  }
  static int CountOf(const std::string& name) { return std::stoi(Do("have \"" + name + '"')); }

  /// Puts blocks in front of the player one after the other, digs them, and collects the drops.
  void Gather(const std::string& block, int count) {
    // Uses the same cell each time, so a block must be gone before the next is put there. The
    // drops stay on the ground until the walk below.
    for (int i = 0; i < count; ++i) {
      Put(0, 80, 3, Block(block));
      Frame();
      LookAt({0, 80, 3});
      Press(View().digButton);
      EXPECT_EQ(Cell(0, 80, 3), 0);
    }
    for (vec3 position : {vec3(0, 81, 3), vec3(0, 81, 0)}) {  // walks to the drops and back
      ThePlayer().SetPosition(position);
      Pass(2);
    }
  }
  /// Crafts the item in the menu and takes it into the hand.
  void Craft(const std::string& name) {
    auto& crafting = Manager::Get<CraftingManager>();
    const auto recipe = std::ranges::find(crafting.GetCraftableList(), name, &Craftable::name);
    States::OpenMenu("Crafting");
    Pass(0.5);
    engine::FindFirst<CraftingFragment>()->Open(**recipe);
    Pass(0.1);
    // The order matters: an item has to be made before it can be used.
    for (const char* button : {"craftButton", "useButton"}) {
      Do(engine::Join("press ", button));
      Pass(0.2);
    }
  }
  // Returns null when there is no plan. The manager owns the plan and removes it when finished, so
  // callers ask again after each placed block instead of keeping the pointer.
  static const PlacedBlueprint* Plan() {
    const auto& plans = Manager::Get<BlueprintManager>().placedBlueprints();
    return plans.empty() ? nullptr : plans[0].get();
  }
  /// Builds the plan block by block until it has this progress, moving the player beside each
  /// block.
  void Build(float progress) {
    // With a progress of 1 the loop ends when Plan() becomes null. The limit of 1000 presses stops
    // it if a press places nothing.
    for (int presses = 0; Plan() && Plan()->progress() < progress && presses < 1000; ++presses) {
      const vec3 next = Plan()->FindNext(ThePlayer().Position())->position.ToVector3();
      // Two cells up and two back, so that the player doesn't stand in the cell to be filled.
      ThePlayer().SetPosition(next + vec3(0, 2, -2));
      LookAt(next);
      Press(View().addButton);
      Frame();
    }
  }
};

TEST_F(CraftingWalkthrough, PlacingAndDiggingAFreeBlockYieldsNoResource) {
  Gather("Oak trunk", 1);
  const int wood = CountOf("Wood");
  Dunmarl::ExampleInventory::HeldBlock = std::uint16_t(Block("Oak trunk"));
  // Aims at the floor cell slightly above its middle, so that the new block lands on top of it, in
  // cell 80.
  LookAt({0, Ground + 0.4f, 3});
  Press(View().addButton);
  ASSERT_EQ(Cell(0, Ground + 1, 3), Block("Oak trunk"));
  // Restarts between placing and digging, so the game must remember across a restart that this
  // block was free.
  CloseAndStart();
  Pass(1);
  LookAt({0, Ground + 1, 3});
  Press(View().digButton);
  ASSERT_EQ(Cell(0, Ground + 1, 3), 0);
  // Sets the player down where a drop would lie, so that any wood would be collected and counted.
  Player::get()->SetDown({0, Ground + 2, 3});
  Pass(2);
  EXPECT_EQ(CountOf("Wood"), wood);
}

TEST_F(CraftingWalkthrough, TheFirstFreeResourcesAreEnoughForANewPlayersFirstHouse) {
  States::OpenMenu("Crafting");
  Pass(0.5);
  Do("press getResources");
  Do("hold Escape 0.1");
  Pass(0.5);
  Craft("Garden shed");
  EXPECT_EQ(Do("screen"), "States.IsometricObjectPlacementState");
}

TEST_F(CraftingWalkthrough, ANewPlayerCanGatherCraftAndBuildAHouse) {
  Gather("Oak trunk", 15);
  Gather("Hay", 3);
  Gather("Clay", 3);
  Gather("Sunflower", 1);
  // Each of the 15 trunks gives one wood, and 2 were there before.
  EXPECT_EQ(CountOf("Wood"), 17) << "a new player has two";

  const std::string names[] = {"Stool", "Chest", "Cushion", "Flower pot"};
  for (int i = 0; const auto& name : names) {
    Craft(name);
    EXPECT_EQ(CountOf(name), 1);
    // Puts the four items side by side at x = -2 to 1, where the last part of the test looks for
    // them.
    LookAt(vec3(i - 2, Ground + 0.4f, 5));
    Press(View().addButton);
    EXPECT_EQ(CountOf(name), 0);
    ++i;
  }
  Craft("Garden shed");
  EXPECT_EQ(Do("screen"), "States.IsometricObjectPlacementState");
  Do("press acceptButton");
  Pass(0.5);
  ASSERT_TRUE(Plan());
  EXPECT_EQ(CountOf("Garden shed"), 0);

  Build(0.4f);
  const int built = Plan()->placedVoxels();
  // Taken before the restart and compared twice: after loading, and when the house is finished,
  // since building from a plan must not cost wood.
  const std::string wood = Do("have Wood");
  CloseAndStart();
  Pass(1);
  ASSERT_TRUE(Plan());
  EXPECT_EQ(Plan()->placedVoxels(), built);
  EXPECT_EQ(Do("have Wood"), wood);

  // Copied now, because finishing the plan removes it together with its list of cells.
  const auto cells = Plan()->Cells();
  Build(1);
  EXPECT_FALSE(Plan()) << "a finished plan is removed";
  CloseAndStart();
  Pass(1);
  EXPECT_FALSE(Plan());
  for (const auto& cell : cells)
    EXPECT_EQ(Cell(cell.position.x, cell.position.y, cell.position.z), cell.block)
        << cell.position.ToString();
  for (int i = 0; const auto& name : names) {
    EXPECT_EQ(Cell(i++ - 2, Ground + 1, 5), Block(name));
    EXPECT_EQ(CountOf(name), 0);
  }
  EXPECT_EQ(Do("have Wood"), wood);
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

}  // namespace
