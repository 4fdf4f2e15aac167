/*
 * Checks trains in the running game, with cars placed from the inventory onto rails that commands
 * have laid. The fixture lays a straight track at x 3 from z -6 to 23. MakeTrain puts the
 * locomotive down first and then the wagons behind it, since a wagon couples to a train that is
 * already there. The tests look at the result through Leader() and Order(), which search the scene
 * anew at each call and so still work after a restart.
 */
#include "vehicles/rails/train_mountable.h"

#include "common/scene/camera_handle.h"
#include "player/inventory/player_data.h"
#include "tests/worlds/play.h"
#include "voxel/behaviours/spawn_template.h"

using namespace Dunmarl;

namespace {
constexpr int Rails = 350, Locomotive = 660, Carriage = 661, Goods = 662;
constexpr int X = 3, Y = 42;

struct TrainTest : Play::GameTest {
  TrainTest() {
    engine::FindTagged("Player")->SetPosition({X, Y + 6, 6});
    for (int z = -6; z < 24; ++z) Lay(X, z);
  }
  static void Lay(int x, int z) {
    Play::Cell(x, Y, z);
    Play::Do(engine::Join("lay ", x, " ", Y, " ", z, " ", Rails));
  }
  /// Places a car of the train on the rails, like the place button.
  static void Put(int block, int z, int x = X) {
    Items().AddToBlocks(std::uint16_t(block), 1);
    ExampleInventory::HeldBlock = std::uint16_t(block);
    const auto* held = Engine::GetVoxelTemplate(std::uint16_t(block)).Get<SpawnTemplate>();
    ASSERT_TRUE(held->Spawn(Engine::PositionToVoxelInfo(float(x), Y, float(z))));
    Items().UseCraftableBlock(std::uint16_t(block), 1);
    Play::Pass(0.2);
  }
  static PlayerItems& Items() { return PlayerData::get().playerItems; }
  // The leader is a car that follows no other one. The result is null if there is none, so Order()
  // needs a train in the world.
  static TrainMountable* Leader() {
    for (TrainMountable* train : engine::FindAll<TrainMountable>())
      if (!train->followTrain) return train;
    return nullptr;
  }
  static std::string Order() {
    std::string names;
    // The first letters of the template names from front to back, such as LCGC for a locomotive, a
    // carriage, a goods wagon and a carriage.
    for (const TrainMountable* car : Leader()->Chain()) names += car->Owner().TemplateName()[0];
    return names;
  }
  static void MakeTrain() {
    Put(Locomotive, 10);
    Put(Carriage, 8);
    Put(Goods, 6);
    Put(Carriage, 5);
  }
};
}  // namespace

TEST_F(TrainTest, WagonsCoupleToTheTrainTheyArePlacedBehind) {
  MakeTrain();
  EXPECT_EQ(Order(), "LCGC");
  for (int z = 3; z < 12; z += 4) Put(Locomotive, z);  // the rails are taken
  EXPECT_EQ(engine::FindAll<TrainMountable>().size(), 4u);
  // Put adds an item and uses it up again, so these three are the locomotives that came back
  // because there was no room at z 3, 7 and 11.
  EXPECT_EQ(Items().GetCraftableCountByBlock(Locomotive), 3);
}

TEST_F(TrainTest, ATrainKeepsItsWagonsInOrderAfterARestart) {
  MakeTrain();
  for (int restart = 0; restart < 3; ++restart) {
    CloseAndStart();
    Play::Pass(4);
    ASSERT_TRUE(Leader());
    EXPECT_EQ(engine::FindAll<TrainMountable>().size(), 4u);
    EXPECT_EQ(Order(), "LCGC");
    // Checked after each of three restarts, so a small shift at each loading would add up and
    // show.
    EXPECT_NEAR(Leader()->Owner().Position().z, 10, 0.3f);
  }
}

TEST_F(TrainTest, ATrainCanBeDrivenFromAnyCar) {
  MakeTrain();
  Play::Pass(1);
  for (TrainMountable* seat : Leader()->Chain()) {
    seat->VehicleActivate();
    for (const char* key : {"W 2", "S 4"}) {
      // The leader is measured whichever car the player sits in, since the whole train has to
      // move.
      const float before = Leader()->Owner().Position().z;
      Play::Do(engine::Join("hold ", key));
      EXPECT_GT(std::abs(Leader()->Owner().Position().z - before), 1) << key;
    }
    EXPECT_GT(glm::distance(CameraHandle::Main()->Owner().Position(), seat->Owner().Position()), 4)
        << "the driver sees his train from behind, not only his own car from inside";
    seat->StopUsing();
    Play::Pass(2);
    EXPECT_EQ(seat->Speed(), 0);
  }
  EXPECT_EQ(Order(), "LCGC");
}

TEST_F(TrainTest, ATrainTurnsASwitchThatBlocksIt) {
  constexpr int Z = 12;
  // The branch runs along z 12 from x 2 to -5 and meets the side of the straight track at x 3,
  // where the rails at first don't lead on.
  for (int x = X - 1; x > X - 9; --x) Lay(x, Z);
  Put(Locomotive, Z, X - 5);
  TrainMountable& engine = *Leader();
  engine.VehicleActivate();
  // The locomotive may face either way on the branch, so the key is chosen that drives it towards
  // the main track.
  Play::Do(engine.Owner().Forward().x > 0 ? "hold W 6" : "hold S 6");
  EXPECT_GT(std::abs(engine.Owner().Position().z - Z), 3);
  EXPECT_NEAR(engine.Owner().Position().x, X, 0.3f);
  EXPECT_EQ(VehicleController::Driven(), &engine);
}

TEST_F(TrainTest, DiggingUpAWagonReturnsItToTheInventory) {
  MakeTrain();
  Leader()->Chain()[2]->OnDig();
  Play::Pass(1);
  EXPECT_EQ(Items().GetCraftableCountByBlock(Goods), 1);
  // The carriage behind the goods wagon has lost its connection. It stays in the world as the
  // third car but no longer belongs to this train.
  EXPECT_EQ(Order(), "LC");
  EXPECT_EQ(engine::FindAll<TrainMountable>().size(), 3u);
  Leader()->OnDig();
  Play::Pass(1);
  EXPECT_EQ(engine::FindAll<TrainMountable>().size(), 2u);
  EXPECT_EQ(Items().GetCraftableCountByBlock(Locomotive), 1);
}

TEST_F(TrainTest, ATrainFallsWhenTheGroundIsDugAway) {
  Put(Locomotive, 10);
  const float before = Leader()->Owner().Position().y;
  // Clears the layers at y 42, 41 and 40, rails included. The new floor at 39 has its top at 39.5
  // where it was 41.5, so the locomotive must come to rest two units lower.
  for (int y = Y; y > Y - 3; --y)
    for (int x = X - 1; x <= X + 1; ++x)
      for (int z = 8; z <= 12; ++z) Play::Do(engine::Join("put ", x, " ", y, " ", z, " 0"));
  for (int x = X - 1; x <= X + 1; ++x)
    for (int z = 8; z <= 12; ++z) Play::Do(engine::Join("put ", x, " ", Y - 3, " ", z, " 1"));
  Play::Pass(3);
  EXPECT_NEAR(Leader()->Owner().Position().y, before - 2, 0.1f);
}
