// Vehicles that stand in the land, and how many the player has.

#include <random>

#include "combat/health.h"
#include "player/inventory/player_data.h"
#include "player/movement/places.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "ports/placed_objects.h"
#include "quests/quest_manager.h"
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

TEST_F(Owned, WhoCanTouchItGetsInWhereverHeLooks) {
  Bag().AddToBlocks(Car, 1);
  const vec3 place = Player::get()->Feet();
  ASSERT_TRUE(PutDown(place + vec3(0, 1, 4)));
  Play::Pass(1);
  const VehicleController* car = Standing().at(0);
  Do("hold E 0.1");
  EXPECT_FALSE(VehicleController::Driven()) << "from afar";
  Player::get()->SetDown(car->Owner().Position() - 2.2f * car->Owner().Forward(), 180.f);
  Play::Pass(0.2);
  Do("hold E 0.1");
  EXPECT_EQ(VehicleController::Driven(), car);
}

TEST_F(Owned, TheHudHidesWhatADriverHasNoHandsFor) {
  Bag().AddToBlocks(Car, 1);
  ASSERT_TRUE(PutDown(Player::get()->Feet() + vec3(0, 1, 4)));
  const auto& hud = States::GameplayStateConnector::Current()->Owner();
  for (const bool drives : {false, true, false}) {
    drives ? Standing().at(0)->VehicleActivate() : Standing().at(0)->StopUsing();
    Play::Pass(0.2);
    for (const char* name : {"crosshair", "blocksButton", "craftingButton"})
      EXPECT_NE(hud.Find(name)->Active(), drives) << name;
  }
}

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

TEST_F(Owned, ACalledVehicleSpawnsClearOfOthers) {
  int id = 910;
  for (const char* path :
       {"vehicles/Plane/Plane", "vehicles/Helicopter/Helicopter", "vehicles/Tank/Tank"}) {
    SCOPED_TRACE(path);
    Bag().AddCraftable(++id, 1);
    engine::Load<engine::Template>(path)->Prototype().Get<VehicleCraftable>()->OnUseAction(id);
    const auto* called = VehicleController::Driven();
    ASSERT_EQ(int(Standing().size()), id - 910);
    for (const auto* other : Standing()) {
      if (other == called) continue;
      EXPECT_GT(glm::distance(other->Owner().Position(), called->Owner().Position()), 2.5f);
    }
    Pass(2);
  }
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

/// Called from the list, or put down as a block.
TEST_F(Owned, AWishCountsTheWayOfThatVehicleAlone) {
  auto& quests = Common::Managers::Manager::Get<QuestManager>();
  auto& crafting = CraftingCatalogue::get();
  const int car = crafting.GetCraftableIdFromBlock(Car), plane = 506;
  auto& rules = quests.worldsQuests.rules;
  std::erase_if(rules.kinds,
                [](auto& kind) { return kind.questType != QuestType::VehicleDistance; });
  ASSERT_EQ(rules.kinds.size(), 1u);
  rules.kinds[0].firstNumber = 0;
  auto wished = [&](int target) -> std::function<int()> {
    rules.targets = [=](ParameterType) { return std::vector{target}; };
    quests.ReRollWorldQuest();
    const Quest quest = quests.GetCurrentWorldQuests().at(0);
    EXPECT_EQ(quest.Target(), target);
    const std::string id = quest.GenerateWorldId();
    return [id] { return PlayerQuests::get().GetWorldQuestProgress(id); };
  };
  auto drive = [] {
    VehicleController::Driven()->Owner().SetPosition(Player::get()->Feet() + engine::Up * 20.0f);
    Play::Pass(2);
  };
  Bag().AddToBlocks(Car, 1);
  for (float aside = -4; aside < 5 && InBag() > 0; ++aside)
    PutDown(Player::get()->Feet() + vec3(aside, 0.5f, 3));
  Pass(0.2);
  ASSERT_EQ(Standing().size(), 1u);
  Standing()[0]->VehicleActivate();
  auto way = wished(car);
  drive();
  EXPECT_GT(way(), 5);
  way = wished(plane);
  drive();
  EXPECT_EQ(way(), 0);
  Bag().AddCraftable(plane, 1);
  crafting.GetCraftable(plane)->CustomItem()->OnUseAction(plane);
  Pass(0.2);
  drive();
  EXPECT_GT(way(), 5);
}

constexpr const char* Fleet[] = {"Bubble/Bubble",
                                 "Van/Van",
                                 "Bus/Bus",
                                 "Motorbike/Motorbike",
                                 "rails/Locomotive",
                                 "Car/Car",
                                 "Plane/Plane",
                                 "Helicopter/Helicopter",
                                 "MotorBoat/MotorBoat",
                                 "SailingBoat/SailingBoat"};
/// In the air, too: tomorrow he has room to stand, and it is there once, as whole as it was.
TEST_F(Owned, WhoGoesToAnotherWorldAtTheWheelFindsItAgain) {
  const std::string home = Worlds().GetLoadedWorld()->uniqueId;
  const std::string other = Worlds().AddNewUserWorld("Other");
  Do("drive vehicles/Car/Car");
  ASSERT_TRUE(VehicleController::Driven());
  Enter(other);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_TRUE(Standing().empty());
  EXPECT_EQ(InBag(), 0);
  Enter(home);
  VisitLand(0, 0);
  EXPECT_EQ(Standing().size(), 1u);
  EXPECT_EQ(InBag(), 0);
}

TEST_F(Owned, WhoClosesTheGameAtTheWheelFindsItAgain) {
  std::size_t count = 0;
  for (const char* path : Fleet) {
    SCOPED_TRACE(path);
    Do(engine::Join("drive vehicles/", path));
    auto* vehicle = VehicleController::Driven();
    ASSERT_TRUE(vehicle);
    vehicle->Owner().SetPosition({0, 50, 0});
    vehicle->Owner().Get<Health>()->SetHp(float(++count));
    Pass(0.5);
    CloseAndStart();
    EXPECT_FALSE(VehicleController::Driven());
    const vec3 middle = Player::get()->Owner().Position();
    EXPECT_EQ(Dunmarl::PlaceWithRoom(middle), middle);
    VisitLand(0, 0);
    const auto all = Standing();
    ASSERT_EQ(all.size(), count);
    float hitPoints = 0;
    for (const auto* one : all) hitPoints += one->Owner().Get<Health>()->hp();
    EXPECT_EQ(hitPoints, float(count * (count + 1) / 2));
  }
}

void End(const std::string& why) {
  std::cout << why << '\n';
  std::_Exit(1);
}

TEST(FleetVictim, DISABLED_LivesWithItsVehiclesUntilKilled) {
  engine::Device::SetDataFolder(std::getenv("FLEET_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!engine::Store::Open()) End("Another game runs");
  Start();
  std::mt19937 random(NextSeed());
  if (engine::Store::GetInt("test.fleet") == 0) {
    VisitLand(0, 0);
    float hitPoints = 0;
    for (const char* path : Fleet) {
      engine::Object* one = engine::Instantiate(engine::Join("vehicles/", path));
      const vec3 aside(float(random() % 40) - 20, 2, float(random() % 40) - 20);
      one->SetPosition(Dunmarl::PlaceWithRoom(Player::get()->Feet() + aside));
      one->Get<Health>()->SetHp(++hitPoints);
      Dunmarl::PlacedObjects::get().RegisterTransform(*one);
    }
    engine::Store::Set("test.fleet", 1);
    if (!Worlds().SaveWorldAndData()) End("The disk refuses");
  }
  while (true) {
    VisitLand(0, 0);
    Pass(3);
    float hitPoints = 0;
    for (const auto* one : Standing()) hitPoints += one->Owner().Get<Health>()->hp();
    if (Standing().size() != std::size(Fleet) || hitPoints != 55)
      End(engine::Join(Standing().size(), " vehicles with ", hitPoints, " hit points"));
    const char there = 1;
    if (write(3, &there, 1) != 1) End("Nobody listens");
    Standing()[random() % std::size(Fleet)]->VehicleActivate();
    Pass(double(random() % 2));
    Do(engine::Join("go ", int(random() % 400), " 60 ", int(random() % 400)));
    Pass(double(random() % 8));
  }
}

struct KilledWithVehicles : StoreTest {};

TEST_F(KilledWithVehicles, FindsEachOfThemOnce) {
  engine::Store::Close();
  setenv("FLEET_FOLDER", folder.c_str(), 1);
  for (int life = 0; life < Kills(); ++life)
    ASSERT_TRUE(LiveUntilKilled("FleetVictim.*", 300'000)) << "one was lost, or came twice";
}
}  // namespace
