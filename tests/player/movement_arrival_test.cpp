// Where the player begins, and comes back to.
#include <unistd.h>

#include <filesystem>

#include "engine/device.h"
#include "engine/store/store.h"
#include "player/movement/player_movement.h"
#include "player/movement/player_position.h"
#include "tests/worlds/play.h"

namespace {
using namespace Play;
using engine::vec3;
namespace Store = engine::Store;

struct Arrival : EngineTest {
  Arrival() {
    engine::Device::SetDataFolder(folder);
    EXPECT_TRUE(Store::Open());
    Start();
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
  }
  ~Arrival() override {
    Store::Close();
    engine::Device::SetDataFolder("");
    std::filesystem::remove_all(folder);
  }
  static engine::Object& Player() { return *engine::FindTagged("Player"); }
  static Dunmarl::PlayerMovement& Body() { return *Player().Get<Dunmarl::PlayerMovement>(); }
  std::string Key() { return "player.position." + Worlds().GetCurrentWorld().uniqueId; }

  std::string folder =
      std::filesystem::temp_directory_path() / ("arrival-test-" + std::to_string(getpid()));
};

TEST_F(Arrival, ANewWorldBeginsOnDryOpenGround) {
  for (const char* name : {"One", "Two", "Three"}) {
    Enter(Worlds().AddNewUserWorld(name));
    vec3 start = Player().Position();
    Pass(0.3);
    EXPECT_TRUE(Body().IsGrounded()) << "at once";
    EXPECT_FALSE(Body().Underwater());
    EXPECT_LT(glm::distance(start, Player().Position()), 0.3f);
    for (int up = 1; up < 10; ++up) {
      auto above = Dunmarl::Engine::PositionToVoxelInfo(start + engine::Up * float(up));
      EXPECT_EQ(above.GetVoxel(), 0) << up;
    }
  }
}

TEST_F(Arrival, AWalkerLandsWhereHeStood) {
  Do("go 30 80 30");
  Put(30, 78, 30, 5);
  Do("go 30 80 30");
  Pass(1);
  ASSERT_TRUE(Body().IsGrounded());
  vec3 stood = Player().Position();
  std::string other = Worlds().AddNewUserWorld("Other"),
              first = Worlds().GetCurrentWorld().uniqueId;
  for (int visit = 0; visit < 2; ++visit) {
    Enter(other);
    Enter(first);
    EXPECT_GT(Player().Position().y, stood.y + 40);
    Pass(5);
    EXPECT_LT(glm::distance(Player().Position(), stood), 0.02f);
  }
  // The same without the landing: who dug in and lost the digging isn't left in the rock.
  Player().Get<PlayerPosition>()->overwriteYOffset = true;
  Store::Set(Key(), "30 78 30");
  Player().Get<PlayerPosition>()->OnGameplayStarted();
  Pass(1);
  EXPECT_LT(glm::distance(Player().Position(), stood), 0.02f);
}

TEST_F(Arrival, ALandingFromAboveIsNeverStored) {
  auto& place = *Player().Get<PlayerPosition>();
  Store::Set(Key(), "12.5 40 -3");
  place.OnGameplayStarted();
  EXPECT_EQ(Player().Position(), vec3(12.5, 90, -3));
  Pass(0.2);
  place.OnGameSavedFrequent();
  EXPECT_EQ(Store::GetText(Key()), "12.5 40 -3");
  Pass(6);
  ASSERT_TRUE(Body().IsGrounded() || Body().Underwater());
  place.OnGameSavedFrequent();
  EXPECT_NE(Store::GetText(Key()), "12.5 40 -3");
  GlobalSettings::SetMode(GlobalSettings::MovingMode::FLYING);
  Store::Set(Key(), "12.5 40 -3");
  place.OnGameplayStarted();
  EXPECT_EQ(Player().Position(), vec3(12.5, 40, -3));
}

}  // namespace
