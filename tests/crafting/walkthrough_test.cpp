// From empty hands to a house of one's own, with the game closed in between.
#include "crafting/crafting_manager.h"
#include "crafting/panels/crafting_fragment.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "tests/crafting/hands.h"

namespace {
using namespace Play;
using Dunmarl::Engine, Dunmarl::Index;
using engine::vec3;

struct CraftingWalkthrough : GameTest {
  static constexpr int Ground = 79;

  /// A meadow in the sky, where nothing else grows.
  CraftingWalkthrough() {
    Do("go 0 81 0");
    for (int x = -6; x <= 6; ++x)
      for (int z = -6; z <= 6; ++z) Put(x, Ground, z, Block("Grass"));
    Pass(0.1);
  }

  static int Block(const std::string& name) {
    for (const auto& block : Engine::Blocks)
      if (block && block->VName == name) return block->index;
    throw std::runtime_error("no block " + name);
  }
  static int Have(const std::string& thing) { return std::stoi(Do("have \"" + thing + '"')); }

  /// Lets blocks grow, one after the other, and digs them.
  void Gather(const std::string& block, int count) {
    for (int i = 0; i < count; ++i) {
      Put(0, 80, 3, Block(block));
      Frame();
      LookAt({0, 80, 3});
      Press(View().digButton);
      EXPECT_EQ(Cell(0, 80, 3), 0);
    }
    for (vec3 place : {vec3(0, 81, 3), vec3(0, 81, 0)}) {  // over what fell out, and back
      ThePlayer().SetPosition(place);
      Pass(2);
    }
  }
  /// In the menu; then it is in the hand.
  void Craft(const std::string& thing) {
    auto& crafting = Manager::Get<CraftingManager>();
    const auto recipe = std::ranges::find(crafting.GetCraftableList(), thing, &Craftable::name);
    States::OpenMenu("Crafting");
    Pass(0.5);
    engine::FindFirst<CraftingFragment>()->Open(**recipe);
    Pass(0.1);
    for (const char* button : {"craftButton", "useButton"}) {
      Do(engine::Join("press ", button));
      Pass(0.2);
    }
  }
  static const PlacedBlueprint* Plan() {
    const auto& plans = Manager::Get<BlueprintManager>().placedBlueprints();
    return plans.empty() ? nullptr : plans[0].get();
  }
  /// Block by block, each from a place beside it.
  void Build(float progress) {
    for (int presses = 0; Plan() && Plan()->progress() < progress && presses < 1000; ++presses) {
      const vec3 next = Plan()->FindNext(ThePlayer().Position())->place.ToVector3();
      ThePlayer().SetPosition(next + vec3(0, 2, -2));
      LookAt(next);
      Press(View().addButton);
      Frame();
    }
  }
};

TEST_F(CraftingWalkthrough, AFreeTrunkThatIsPlacedAndDugIsNoWood) {
  Gather("Oak trunk", 1);
  const int wood = Have("Wood");
  Dunmarl::ExampleInventory::HeldBlock = std::uint16_t(Block("Oak trunk"));
  LookAt({0, Ground + 0.4f, 3});
  Press(View().addButton);
  ASSERT_EQ(Cell(0, Ground + 1, 3), Block("Oak trunk"));
  CloseAndStart();
  Pass(1);
  LookAt({0, Ground + 1, 3});
  Press(View().digButton);
  ASSERT_EQ(Cell(0, Ground + 1, 3), 0);
  Player::get()->SetDown({0, Ground + 2, 3});
  Pass(2);
  EXPECT_EQ(Have("Wood"), wood);
}

TEST_F(CraftingWalkthrough, FromEmptyHandsToAHouse) {
  Gather("Oak trunk", 15);
  Gather("Hay", 3);
  Gather("Clay", 3);
  Gather("Sunflower", 1);
  EXPECT_EQ(Have("Wood"), 17) << "a new player has two";

  const std::string things[] = {"Stool", "Chest", "Cushion", "Flower pot"};
  for (int i = 0; const auto& thing : things) {
    Craft(thing);
    EXPECT_EQ(Have(thing), 1);
    LookAt(vec3(i - 2, Ground + 0.4f, 5));
    Press(View().addButton);
    EXPECT_EQ(Have(thing), 0);
    ++i;
  }
  Craft("Garden shed");
  EXPECT_EQ(Do("screen"), "States.IsometricObjectPlacementState");
  Do("press acceptButton");
  Pass(0.5);
  ASSERT_TRUE(Plan());
  EXPECT_EQ(Have("Garden shed"), 0);

  Build(0.4f);
  const int built = Plan()->placedVoxels();
  const std::string wood = Do("have Wood");
  CloseAndStart();
  Pass(1);
  ASSERT_TRUE(Plan());
  EXPECT_EQ(Plan()->placedVoxels(), built);
  EXPECT_EQ(Do("have Wood"), wood);

  const auto cells = Plan()->Cells();
  Build(1);
  EXPECT_FALSE(Plan()) << "it is a house now";
  CloseAndStart();
  Pass(1);
  EXPECT_FALSE(Plan());
  for (const auto& cell : cells)
    EXPECT_EQ(Cell(cell.place.x, cell.place.y, cell.place.z), cell.block) << cell.place.ToString();
  for (int i = 0; const auto& thing : things) {
    EXPECT_EQ(Cell(i++ - 2, Ground + 1, 5), Block(thing));
    EXPECT_EQ(Have(thing), 0);
  }
  EXPECT_EQ(Do("have Wood"), wood);
  EXPECT_EQ(log.find("error"), std::string::npos) << log;
}

}  // namespace
