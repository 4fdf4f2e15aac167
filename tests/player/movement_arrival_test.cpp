// Tests of where the player is when a world is entered for the first time or again.
#include <unistd.h>

#include <filesystem>

#include "common/scene/time_controller.h"
#include "engine/device.h"
#include "engine/store/store.h"
#include "options/global_settings.h"
#include "player/movement/player_controller.h"
#include "player/movement/player_movement.h"
#include "player/movement/player_position.h"
#include "tests/worlds/play.h"
#include "worlds/storage/files_loader.h"

namespace {
using namespace Play;
using engine::vec3;
namespace Store = engine::Store;

struct Arrival : EngineTest {
  // The data folder is set before the store is opened, so that the test's records go into a fresh
  // folder. The member folder is initialised before this body runs, although it is declared
  // further down.
  Arrival() {
    engine::Device::SetDataFolder(folder);
    EXPECT_TRUE(Store::Open());
    Start();
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  }
  ~Arrival() override {
    // The store is closed before its folder is deleted.
    Store::Close();
    engine::Device::SetDataFolder("");
    std::filesystem::remove_all(folder);
  }
  // Looks the player up on each call, so a test that has entered another world doesn't go on using
  // the player of the world before.
  static engine::Object& Player() { return *engine::FindTagged("Player"); }
  static Dunmarl::PlayerMovement& Body() { return *Player().Get<Dunmarl::PlayerMovement>(); }
  // The record belongs to one world. Its text holds x, y and z, which two angles can follow.
  std::string Key() { return "player.position." + Worlds().GetCurrentWorld().uniqueId; }

  std::string folder = FreshFolder();
};

TEST_F(Arrival, ANewWorldBeginsOnDryOpenGround) {
  for (const char* name : {"One", "Two", "Three"}) {
    Enter(Worlds().AddNewUserWorld(name));
    // The position is taken before time passes. If the start were in the air, the player would
    // fall and be more than 0.3 away afterwards.
    vec3 start = Player().Position();
    Pass(0.3);
    EXPECT_TRUE(Body().IsGrounded()) << "the player doesn't start in the air";
    EXPECT_FALSE(Body().Underwater());
    EXPECT_LT(glm::distance(start, Player().Position()), 0.3f);
    // The nine cells above the start must be empty, so that nobody begins under a tree or in a
    // cave.
    for (int up = 1; up < 10; ++up) {
      auto above = Dunmarl::Engine::PositionToVoxelInfo(start + engine::Up * float(up));
      EXPECT_EQ(above.GetVoxel(), 0) << up;
    }
  }
}

TEST_F(Arrival, ANewWorldOfIslandsBeginsOnLand) {
  for (int seed : {1, 19, 38}) {  // near the centre of the last two there is only sea or forest
    std::string id = Worlds().AddNewUserWorld("Far out", "islands");
    // The seed must be stored before the world is entered, because its ground is made from it.
    FilesLoader().SaveSeed(Worlds().GetWorldById(id)->GetPath(), seed);
    Enter(id);
    EXPECT_FALSE(Body().Underwater()) << seed;
    EXPECT_NE(Player().Position().x, 0) << seed << ": no start position was found";
  }
}

TEST_F(Arrival, PositionAndViewDirectionAreRestored) {
  Do("go 30 80 30");
  for (int x = 28; x <= 32; ++x)
    for (int z = 28; z <= 32; ++z) Put(x, 78, z, 5), Put(x, 81, z, 5);  // under a roof
  // The position lies off the centre of the cell, so a restored position that was rounded to whole
  // cells would fail. The floor and the roof leave only two free cells, so a search from above
  // would end on the roof.
  Do("go 30.3 80 29.8");
  Pass(1);
  ASSERT_TRUE(Body().IsGrounded());
  engine::Object& eyes = *Player().Find("Main Camera");
  // The two angles belong to different objects: the player turns sideways and the camera tilts up
  // and down.
  Player().SetAngles({0, 123, 0});
  eyes.SetLocalAngles({-35, 0, 0});
  const vec3 stood = Player().Position(), looked = eyes.Forward();
  const std::string other = Worlds().AddNewUserWorld("Other"),
                    first = Worlds().GetCurrentWorld().uniqueId;
  // The second visit shows that saving a restored position doesn't shift it a little further each
  // time.
  for (int visit = 0; visit < 2; ++visit) {
    Enter(other);
    Enter(first);
    Pass(1);
    EXPECT_LT(glm::distance(Player().Position(), stood), 0.001f);
    EXPECT_LT(glm::distance(Player().Find("Main Camera")->Forward(), looked), 0.001f);
  }
  // Older versions stored no angles. Here the position is inside a block, from which the player
  // must be moved.
  Store::Set(Key(), "30 78 30");
  Player().Get<PlayerPosition>()->OnGameplayStarted();
  Pass(1);
  EXPECT_GT(Player().Position().y, 79);
}

TEST_F(Arrival, APlayerWhoseSavedPositionIsBlockedStandsBesideItAndNotOnTheRoof) {
  Do("go 31 80 31");
  // Builds a closed room of 3 x 3 cells with the floor at 78, the ceiling at 82 and air between
  // them.
  for (int x = 30; x <= 32; ++x)
    for (int z = 30; z <= 32; ++z)
      for (int y = 78; y <= 82; ++y) Put(x, y, z, y == 78 || y == 82 ? 5 : 0);
  PlayerPosition::ClearPositionFromThisWorld();
  // Cells reach half a unit to each side of their number. The floor's surface is at 78.5, and the
  // middle of a standing player is 0.76 above it, at 79.26.
  Store::Set(Key(), "31 79.26 31 0 0");
  for (int filledWith : {5, 459}) {  // stone, and a wardrobe
    Put(31, 79, 31, filledWith);
    Player().Get<PlayerPosition>()->OnGameplayStarted();
    EXPECT_NEAR(Player().Position().y, 79.26f, 0.1f) << filledWith;
    // A distance of 1 at the same height is the neighbouring cell of the room. On the roof the
    // player would stand at about 83.26.
    EXPECT_NEAR(glm::distance(Player().Position(), {31, 79.26f, 31}), 1, 0.1f) << filledWith;
  }
}

TEST_F(Arrival, ADamagedSavedPositionIsReplacedByTheSpawnPoint) {
  PlayerPosition::ClearPositionFromThisWorld();
  Player().Get<PlayerPosition>()->OnGameplayStarted();
  // Without a saved position the player arrives at the spawn point, which is what each damaged
  // record must lead to as well.
  const vec3 start = Player().Position();
  // The records cover numbers far outside the world, values that aren't numbers, and a sound
  // position with an infinite angle.
  for (const char* damaged : {"1e9 20 1e9 0 0", "-16 -2e7 77 0 0", "1e38 1e38 1e38 1e38 1e38",
                              "nan 20 nan", "0 80 0 inf 0"}) {
    Store::Set(Key(), damaged);
    // Moves the player away first. Otherwise a record that is merely ignored would leave him at
    // the spawn point and pass.
    Player().SetPosition({40, 90, 40});
    Player().Get<PlayerPosition>()->OnGameplayStarted();
    EXPECT_EQ(Player().Position(), start) << damaged;
  }
}

TEST_F(Arrival, APlayerWhoLeftInAVehicleReturnsBesideIt) {
  Do("go 30 80 30");
  for (int x = 24; x <= 36; ++x)
    for (int z = 24; z <= 36; ++z) Put(x, 78, z, 5);
  engine::Object& car = engine::CreateObject("car");
  car.Add<engine::BoxCollider>().size = vec3(3);
  car.SetPosition({30, 80, 30});
  // The hold is kept in a variable because letting go of it would end the ride. Entering the other
  // world must end it from the other side, so it is false afterwards.
  auto driver = Carried::Take(car, {.hidden = true, .takesAlong = true});
  const std::string first = Worlds().GetCurrentWorld().uniqueId;
  Enter(Worlds().AddNewUserWorld("Other"));
  EXPECT_FALSE(driver);
  EXPECT_FALSE(Body().IsParked() || Body().movementBlock);
  Enter(first);
  Pass(0.5);
  EXPECT_FALSE(car.Get<engine::Collider>()->Intersects(*Player().Get<engine::Collider>()));
  EXPECT_NEAR(Player().Position().y, 79.26f, 0.1f);
  EXPECT_LT(glm::distance(Player().Position(), car.Position()), 5);
}

TEST_F(Arrival, APlayerWhoLeftOnABoatReturnsOntoItsDeck) {
  const std::string first = Worlds().GetCurrentWorld().uniqueId,
                    flat = Worlds().AddNewUserWorld("Flat", "flat");
  Enter(flat);
  Pass(1);
  // A pool of 29 x 29 cells, four deep, for the boats.
  for (int x = -14; x <= 14; ++x)
    for (int z = -14; z <= 14; ++z)
      for (int y = 12; y <= 15; ++y) Put(x, y, z, Dunmarl::Engine::usefulIDs.waterBlockID);
  for (const char* boat : {"SailingBoat", "Yacht", "Frigate"}) {
    SCOPED_TRACE(boat);
    Do("go 0 18 0");
    Do(engine::Join("drive vehicles/", boat, "/", boat));
    Pass(1);
    Enter(first);
    Enter(flat);
    // The position is taken right on arrival and compared three seconds later. A player who was
    // put inside the hull or beside the boat would sink, slide or fall meanwhile.
    const vec3 woke = Player().Position();
    Pass(3);
    EXPECT_FALSE(Body().Underwater());
    EXPECT_FALSE(Player().Get<Dunmarl::CapsuleMotor>()->carried);
    EXPECT_LT(glm::distance(Player().Position(), woke), 0.5f);
    // Removes the boat, so the next one finds free water.
    engine::DestroyNow(engine::FindObject(boat));
  }
}

TEST_F(Arrival, WhoFallsOutOfTheWorldComesDownBesideThePit) {
  Enter(Worlds().AddNewUserWorld("Flat", "flat"));
  Pass(1);
  Do("place 0 17 0 vehicles/Car/Car");
  Pass(1);
  Do("dig -4 -20 -4 9 36 9");
  // Puts the player below the car's ground, inside the pit. Both have to be above 15 in the end,
  // and a player who merely landed at the bottom would be far lower.
  Do("go 0 5 0");
  Pass(12);
  EXPECT_TRUE(Body().IsGrounded());
  EXPECT_GT(Player().Position().y, 15);
  ASSERT_TRUE(engine::FindObject("Car"));
  EXPECT_GT(engine::FindObject("Car")->Position().y, 15);
}

TEST_F(Arrival, AWorldCanStartThePlayerInACarOrOnAHorse) {
  // Without a saved position the arrival counts as the first one, and only then does the world's
  // vehicle or mount matter.
  auto begin = [this] {
    PlayerPosition::ClearPositionFromThisWorld();
    Player().Get<PlayerPosition>()->OnGameplayStarted();
    Pass(1);
  };
  auto& world = *Dunmarl::Engine::EngineInstance;
  world.startPlayerVehicleTemplate = engine::Load<engine::Template>("vehicles/Car/Car");
  begin();
  EXPECT_TRUE(Player().Get<PlayerController>()->isInVehicle());
  Player().Get<PlayerController>()->LeaveVehicle();
  // The car is taken out again, so that the second start can only lead to the horse.
  world.startPlayerVehicleTemplate = nullptr;
  world.startPlayerMountableTemplate = engine::Load<engine::Template>("mobs/Horse/Horse");
  begin();
  EXPECT_EQ(Body().mode(), Dunmarl::PlayerMovement::Mode::MOUNTED);
  EXPECT_TRUE(Body().IsGrounded());
}

TEST_F(Arrival, PlayTimeIsCounted) {
  const int before = Store::GetInt(TimeController::GAMEPLAY_TIME_PREF_KEY);
  Pass(5);
  // The time is stored as whole seconds, so it can be off by one depending on when the last second
  // was counted.
  EXPECT_NEAR(Store::GetInt(TimeController::GAMEPLAY_TIME_PREF_KEY) - before, 5, 1);
}

}  // namespace
