// Vehicles that stand in the land, and how many the player has.
#include <signal.h>
#include <sys/wait.h>

#include <random>

#include "combat/health.h"
#include "player/inventory/player_data.h"
#include "player/player.h"
#include "tests/engine/victim.h"
#include "tests/worlds/play.h"
#include "vehicles/traffic/car_mob.h"
#include "vehicles/vehicle_controller.h"
#include "vehicles/vehicle_craftable.h"
#include "voxel/core/standing.h"

namespace {
using namespace Play;
using engine::vec3;

constexpr int Car = 640;
PlayerItems& Bag() { return PlayerData::get().playerItems; }
int InBag() { return Bag().GetCraftableCountByBlock(Car); }
/// But for those that others drive about.
std::vector<VehicleController*> Standing() {
  auto all = engine::FindAll<VehicleController>();
  std::erase_if(all, [](auto* vehicle) { return vehicle->Owner().template Get<CarMob>(); });
  return all;
}

/// Puts the player onto the ground there, and waits for what comes with the land.
void VisitLand(float x, float z) {
  Do(engine::Join("go ", x, " 60 ", z));
  Play::Pass(3);
  if (auto ground = Dunmarl::Standing::GroundBelow(Player::get()->Feet(), 80))
    Player::get()->SetDown(*ground + engine::Up);
}

/// As the hand does.
bool PutDown(vec3 place) {
  const auto cell = Dunmarl::Engine::PositionToVoxelInfo(place);
  if (InBag() < 1 || !Dunmarl::Voxel::PlaceBlock(cell, Car)) return false;
  Bag().UseCraftableBlock(Car, 1);
  return true;
}

struct Owned : GameTest {
  Owned() { VisitLand(0, 0); }
};

TEST_F(Owned, NoneIsLostOrDoubledInAnyOrder) {
  std::mt19937 random(11);
  Bag().AddToBlocks(Car, 4);
  int all = 4;
  for (int i = 0; i < 60; ++i) {
    const auto standing = Standing();
    VehicleController* one = standing.empty() ? nullptr : standing[random() % standing.size()];
    const int what = int(random() % 8);
    SCOPED_TRACE(engine::Join(i, ": ", what));
    if (what < 3) {
      PutDown(Player::get()->Feet() + vec3(float(random() % 9) - 4, 0.5f, float(random() % 9) - 4));
    } else if (what == 3 && one) {
      one->OnDig();
    } else if (what == 4 && one && random() % 2) {
      one->Owner().Get<Health>()->OnHit(1000);
      --all;
    } else if (what == 5 && one) {
      one->VehicleActivate();
      EXPECT_EQ(VehicleController::Driven(), one);
    } else if (what == 6) {
      VisitLand(300, 0);
      EXPECT_TRUE(Standing().empty());
      VisitLand(0, 0);
    } else if (what == 7 && one) {
      one->VehicleActivate();
      Player::get()->Owner().Get<PlayerController>()->LeaveVehicle();
    }
    Pass(0.2);
    ASSERT_EQ(int(Standing().size()) + InBag(), all);
  }
  EXPECT_GT(all, 0);
}

TEST_F(Owned, OneThatIsCalledComesFromWhereverItStands) {
  engine::Resources::Mount(TestFolder + "/vehicles/content");
  constexpr int Id = 910;
  Bag().AddCraftable(Id, 1);
  auto& item =
      *engine::Load<engine::Template>("test-vehicles/kite")->Prototype().Get<VehicleCraftable>();
  auto call = [&] {
    item.OnUseAction(Id);
    Pass(0.2);
    ASSERT_EQ(Standing().size(), 1u);
    EXPECT_TRUE(Standing()[0]->isInUse());
    EXPECT_EQ(Bag().GetCraftableCount(Id), 1);
  };
  call();
  Standing()[0]->Owner().Get<Health>()->SetHp(17);
  Standing()[0]->StopUsing();
  Pass(1);
  item.OnUseAction(Id);
  EXPECT_FALSE(Standing()[0]->isInUse()) << "too soon";
  Pass(20);

  VisitLand(300, 0);  // it stays behind
  EXPECT_TRUE(Standing().empty());
  call();
  EXPECT_EQ(Standing()[0]->Owner().Get<Health>()->hp(), 17);
  Standing()[0]->OnDig();
  Pass(20);
  EXPECT_TRUE(Standing().empty());
  call();
  EXPECT_EQ(Standing()[0]->Owner().Get<Health>()->hp(), 17);
  Standing()[0]->Wreck();
  Pass(0.1);
  EXPECT_EQ(Bag().GetCraftableCount(Id), 0);
  EXPECT_FALSE(Player::get()->Carrier());
}

constexpr std::size_t Fleet = 10;
void End(const std::string& why) {
  std::cout << why << '\n';
  std::_Exit(1);
}

TEST(FleetVictim, DISABLED_LivesWithItsCarsUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("FLEET_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!engine::Store::Open()) End("Another game runs");
  Start();
  std::mt19937 random(std::random_device{}());
  if (engine::Store::GetInt("test.fleet") == 0) {
    VisitLand(0, 0);
    Bag().AddToBlocks(Car, int(Fleet));
    while (InBag() > 0) {
      const vec3 place(float(random() % 40) - 20, 0.5f, float(random() % 40) - 20);
      PutDown(Player::get()->Feet() + place);
    }
    const auto all = Standing();
    for (std::size_t i = 0; i < all.size(); ++i) all[i]->Owner().Get<Health>()->SetHp(float(i) + 1);
    engine::Store::Set("test.fleet", 1);
    if (!Worlds().SaveWorldAndData()) End("The disk refuses");
  }
  while (true) {
    VisitLand(0, 0);
    Pass(3);
    float hitPoints = 0;
    for (const auto* car : Standing()) hitPoints += car->Owner().Get<Health>()->hp();
    if (Standing().size() + std::size_t(InBag()) != Fleet || hitPoints != 55)
      End(engine::Join(Standing().size(), " cars with ", hitPoints, " hit points"));
    const char there = 1;
    if (write(3, &there, 1) != 1) End("Nobody listens");
    Standing()[random() % Fleet]->VehicleActivate();
    Pass(double(random() % 2));
    Do(engine::Join("go ", int(random() % 400), " 60 ", int(random() % 400)));
    Pass(double(random() % 8));
  }
}

struct KilledWithCars : StoreTest {};

TEST_F(KilledWithCars, FindsEachOfThemOnce) {
  engine::Store::Close();
  setenv("FLEET_FOLDER", folder.c_str(), 1);
  std::mt19937 random(std::random_device{}());
  for (int life = 0; life < 50; ++life) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    const pid_t child = StartVictim("FleetVictim.*", pipes[1]);
    close(pipes[1]);
    char there;
    EXPECT_EQ(read(pipes[0], &there, 1), 1);
    usleep(random() % 300'000);
    ::kill(child, SIGKILL);
    int status;
    waitpid(child, &status, 0);
    close(pipes[0]);
    ASSERT_EQ(WTERMSIG(status), SIGKILL) << "a car was lost, or came twice";
  }
}
}  // namespace
