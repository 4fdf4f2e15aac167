// The screen on which the player positions a building before placing it.
#include "crafting/blueprints/blueprint_manager.h"
#include "crafting/blueprints/isometric_object_placement_state.h"
#include "engine/canvas/button.h"
#include "player/inventory/player_data.h"
#include "player/movement/player_movement.h"
#include "tests/worlds/play.h"
#include "voxel/store/chunk_data_files.h"
#include "voxel/terrain/common_terrain_generator.h"

namespace {
using namespace Play;
using Dunmarl::BlueprintData, Dunmarl::Engine, Dunmarl::Index;
using Screen = States::IsometricObjectPlacementState;
// Ghost is the block that a plan shows in the world where a real block is still to be built.
constexpr int Stone = 5, Planks = 102, Ghost = 1118, ItemId = 16;

// Each test starts on a floor at y = 80 that is 41 by 41 cells wide, with the player above its
// middle. The hut exists only in memory and is found through the resource cache, so its key must
// be "Blueprints/" followed by the name given to Open.
struct BlueprintPlacement : GameTest {
  BlueprintPlacement() {
    std::ranges::fill(hut->voxelsArray, Planks);
    engine::Resources::AddToCache(typeid(BlueprintData), "Blueprints/Hut", hut);
    // A flat stone floor in the air, far above the terrain
    Do("go 0 82 0");
    // A block reaches half a cell around its coordinates, so this floor spans y 79.5 to 80.5. The
    // tests expect a hut whose lowest layer replaces the floor to begin at 79.5.
    for (int x = -20; x <= 20; ++x)
      for (int z = -20; z <= 20; ++z) Put(x, 80, z, Stone);
    engine::FindFirst<Dunmarl::PlayerMovement>()->Owner().SetAngles({0, 0, 0});
  }
  Screen& Open(const std::string& name = "Hut") {
    // The quotes keep a name with a space, such as "Garden shed", together as one argument.
    Do("plan \"" + name + '"');
    Pass(0.5);
    EXPECT_TRUE(screens.IsCurrentStateA<Screen>());
    return screens.GetStateInstance<Screen>();
  }
  static IsometricPlaceableBlueprint* Building() {
    // This is null when no preview exists, which a test uses to check that leaving the screen
    // removes it.
    return engine::FindFirst<IsometricPlaceableBlueprint>();
  }
  void Press(engine::Button* button) {
    button->Click();
    Pass(0.2);
  }
  /// Returns the ids of all blocks around the building site.
  static std::vector<int> SiteBlocks() {
    // The cells are visited in a fixed order, so comparing two results compares the world cell by
    // cell. The layers from 79 to 86 include one below the floor and several above a hut standing
    // on it.
    std::vector<int> blocks;
    for (int x = -20; x <= 20; ++x)
      for (int z = -20; z <= 20; ++z)
        for (int y = 79; y <= 86; ++y)
          blocks.push_back(Engine::PositionToVoxelInfo(engine::vec3(x, y, z)).GetVoxel());
    return blocks;
  }
  std::shared_ptr<BlueprintData> hut = std::make_shared<BlueprintData>(4, 3, 6);
  StateMachineManager& screens = Manager::Get<StateMachineManager>();
  BlueprintManager& plans = Manager::Get<BlueprintManager>();
};

TEST_F(BlueprintPlacement, ThePreviewChangesNoBlockOfTheWorld) {
  const auto before = SiteBlocks();
  Screen& screen = Open();
  EXPECT_EQ(engine::Clock::Scale(), 0);
  // Four quarter turns show the hut in every direction, and each is combined with a move to
  // another place.
  for (int i = 0; i < 4; ++i) {
    screen.connector()->rotateButton->Click();
    Building()->Move({1, 0.5f}, *engine::FindObject("isometric camera"));
    Pass(0.1);
    EXPECT_EQ(SiteBlocks(), before);
  }
  Press(screen.connector()->backButton);
  // The back button asks a question first. The left button answers no and keeps the screen open,
  // the right one answers yes and leaves it.
  Do("press leftButton");
  Pass(0.2);
  EXPECT_TRUE(screens.IsCurrentStateA<Screen>()) << "the player answered no";
  Press(screen.connector()->backButton);
  Do("press rightButton");
  Pass(0.2);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(engine::Clock::Scale(), 1);
  EXPECT_FALSE(Building());
  EXPECT_EQ(SiteBlocks(), before);
  EXPECT_TRUE(plans.placedBlueprints().empty());
}

TEST_F(BlueprintPlacement, ThePreviewStandsOnTheGroundWhereverItIsMoved) {
  for (int z = -20; z <= 20; ++z)
    for (int x = 4; x <= 20; ++x) Put(x, 81, z, Stone);  // a step
  Screen& screen = Open();
  EXPECT_EQ(Building()->GetBounds().Min().y, 79.5f) << "its floor takes the place of the ground";
  const engine::Object& camera = *engine::FindObject("isometric camera");
  // 100 frames of 0.02 seconds are 2 seconds. At half input that gives about 10 cells, which is
  // well onto the step beginning at x = 4.
  for (int i = 0; i < 100; ++i) {
    engine::Loop::Frame(0.02);
    Building()->Move({0.5f, 0}, camera);
  }
  EXPECT_NEAR(Building()->Owner().Position().x, 10, 1) << "ten cells a second at full speed";
  EXPECT_EQ(Building()->GetBounds().Min().y, 80.5f);
  // Ten seconds at full input would be 100 cells, so only a limit can stop the building 32 cells
  // from the origin.
  for (int i = 0; i < 500; ++i) {
    engine::Loop::Frame(0.02);
    Building()->Move({0, 1}, camera);
  }
  const engine::vec3 end = Building()->Owner().Position();
  EXPECT_NEAR(glm::length(engine::vec2(end.x, end.z)), 32, 1) << "no farther";
  for (int i = 0; i < 500; ++i) {
    engine::Loop::Frame(0.02);
    Building()->Move({-0.3f, -1}, camera);
  }
  screen.connector()->rotateButton->Click();
  EXPECT_EQ(Building()->GetBounds().size, engine::vec3(6, 3, 4));
}

TEST_F(BlueprintPlacement, ABuildingStandsOnTheHillAndNotInALowTunnelBelow) {
  // This roof leaves a gap of one cell at y = 81 above the floor. The building must take the upper
  // layer as its ground, so it begins at 81.5.
  for (int x = -20; x <= 20; ++x)
    for (int z = -20; z <= 20; ++z) Put(x, 82, z, Stone);
  Open();
  EXPECT_EQ(Building()->GetBounds().Min().y, 81.5f);
}

TEST_F(BlueprintPlacement, ABuildingCanReplaceTerrainButNotBuiltBlocks) {
  for (int z = -20; z <= 20; ++z)
    for (int y = 81; y < 84; ++y) Put(1, y, z, Stone);  // a ridge
  Put(0, 82, 0, Planks);                                // a built block, such as a roof
  Screen& screen = Open();
  // The ridge is three blocks high but only one cell wide, and it doesn't lift the building off
  // the floor.
  EXPECT_EQ(Building()->GetBounds().Min().y, 79.5f);
  Press(screen.connector()->acceptButton);
  EXPECT_TRUE(screens.IsCurrentStateA<Screen>()) << "refused";
  EXPECT_EQ(Cell(0, 82, 0), Planks);
  // With the planks gone, only stone is in the way, and the same position is accepted.
  Put(0, 82, 0, 0);
  Press(screen.connector()->acceptButton);
  EXPECT_EQ(plans.placedBlueprints().size(), 1u);
}

TEST_F(BlueprintPlacement, OnlyGeneratedTerrainCountsAsGround) {
  constexpr int Granite = 16;
  auto* land = dynamic_cast<Dunmarl::CommonTerrainGenerator*>(Engine::TerrainGenerator.Get());
  ASSERT_TRUE(land);
  // The generator's own stone is set here, so the test knows which block counts as natural below
  // the surface.
  land->otherIDs.stoneBlockID = Granite;
  const int surface = land->GroundAt(Engine::WorldSeed(), 5, 5).surface;
  NaturalLand natural;
  EXPECT_TRUE(natural.IsGround({5, surface - 7, 5}, Granite));
  EXPECT_FALSE(natural.IsGround({5, surface - 7, 5}, Planks)) << "a cellar";
  EXPECT_FALSE(natural.IsGround({5, surface + 3, 5}, Granite)) << "a wall";
}

TEST_F(BlueprintPlacement, ThePlacedPlanAndItsUsedItemAreStoredTogether) {
  auto& items = PlayerData::get().playerItems;
  items.AddCraftable(ItemId, 1);
  // The item is on the disk before the plan is placed. A count of 0 after the restart therefore
  // shows that its use was stored too.
  engine::Store::Flush();
  Screen& screen = Open("Garden shed");
  Building()->craftableId = ItemId;
  Press(screen.connector()->acceptButton);
  EXPECT_TRUE(States::IsPlaying());
  ASSERT_EQ(plans.placedBlueprints().size(), 1u);
  EXPECT_EQ(items.GetCraftableCount(ItemId), 0);
  const Index floor = plans.placedBlueprints()[0]->FindNext({0, 80, 0})->position;
  EXPECT_EQ(Cell(floor.x, floor.y, floor.z), Ghost);
  EXPECT_EQ(floor.y, 80);

  // Restart the game from what is on the disk.
  engine::Loop::Reset();
  engine::Clock::UseSteppedTime();
  // The folder must be set before the store is opened, or the restarted game wouldn't read the
  // files written above.
  engine::Device::SetDataFolder(folder);
  ASSERT_TRUE(engine::Store::Open());
  Start();
  // Both managers are fetched again, because the references taken earlier belong to the game
  // before the restart.
  EXPECT_EQ(PlayerData::get().playerItems.GetCraftableCount(ItemId), 0);
  EXPECT_EQ(Manager::Get<BlueprintManager>().placedBlueprints().size(), 1u);
}

}  // namespace
