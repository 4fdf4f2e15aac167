// The vehicles that the player owns, in the world and in his inventory.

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

// This is a block id, which differs from the craftable id: the distance quest test converts it
// with GetCraftableIdFromBlock before it compares.
constexpr int Car = 640;
PlayerItems& Bag() { return PlayerData::get().playerItems; }
int InBag() { return Bag().GetCraftableCountByBlock(Car); }
/// All vehicles in the loaded chunks except traffic.
std::vector<VehicleController*> InWorld() {
  auto all = engine::FindAll<VehicleController>();
  // Traffic is told apart by its CarMob component, so cars that drive by on the streets don't
  // change the counts of the tests.
  std::erase_if(all, [](auto* vehicle) { return vehicle->Owner().template Get<CarMob>(); });
  return all;
}

/// Puts the player onto the ground there, and waits until the chunks around are loaded.
void VisitLand(float x, float z) {
  // The jump goes to height 60, and the wait lets chunks load before the ground is searched. If no
  // ground is found, the player stays where he is.
  Do(engine::Join("go ", x, " 60 ", z));
  Play::Pass(3);
  if (auto ground = Dunmarl::Standing::GroundBelow(Player::get()->Feet(), 80))
    Player::get()->SetDown(*ground + engine::Up);
}

/// Places a car from the inventory, like the place button.
bool PutDown(vec3 position) {
  const auto cell = Dunmarl::Engine::PositionToVoxelInfo(position);
  // The item is used up only after the block was placed. A failed attempt therefore leaves both
  // the inventory and the world as they were.
  if (InBag() < 1 || !Dunmarl::Voxel::PlaceBlock(cell, Car)) return false;
  Bag().UseCraftableBlock(Car, 1);
  return true;
}

struct Owned : GameTest {
  Owned() { VisitLand(0, 0); }
};

TEST_F(Owned, TheUseKeyEntersAVehicleWithinReachWithoutAiming) {
  Bag().AddToBlocks(Car, 1);
  ASSERT_TRUE(PutDown(Player::get()->Feet() + vec3(0, 1, 4)));
  Play::Pass(1);
  const VehicleController* car = InWorld().at(0);
  Do("hold E 0.1");
  EXPECT_FALSE(VehicleController::Driven()) << "the car is out of reach";
  // The car was about four units away before, and now its middle is 2.2 units away, so the same
  // key press must succeed.
  Player::get()->SetDown(car->Owner().Position() - 2.2f * car->Owner().Forward(), 180.f);
  Play::Pass(0.2);
  Do("hold E 0.1");
  EXPECT_EQ(VehicleController::Driven(), car);
}

TEST_F(Owned, TheHudHidesTheCrosshairAndBuildingButtonsWhileDriving) {
  Bag().AddToBlocks(Car, 1);
  ASSERT_TRUE(PutDown(Player::get()->Feet() + vec3(0, 1, 4)));
  const auto& hud = States::GameplayStateConnector::Current()->Owner();
  // The third round checks that the crosshair and the buttons come back after driving. The first
  // one calls StopUsing on a car that nobody has entered, which must do no harm.
  for (const bool drives : {false, true, false}) {
    drives ? InWorld().at(0)->VehicleActivate() : InWorld().at(0)->StopUsing();
    Play::Pass(0.2);
    for (const char* name : {"crosshair", "blocksButton", "craftingButton"})
      EXPECT_NE(hud.Find(name)->Active(), drives) << name;
  }
}

// Random actions run against one rule: the vehicles in the world and those in the inventory
// together make up the number that was given out, less those destroyed.
TEST_F(Owned, VehiclesAreNeverLostOrDuplicated) {
  // The seed is fixed, so a failure can be repeated, and the trace below names the round and the
  // action.
  std::mt19937 random(11);
  Bag().AddToBlocks(Car, 4);
  int all = 4;
  for (int i = 0; i < 60; ++i) {
    const auto present = InWorld();
    // Without a vehicle in the world this is null, and the actions that need one do nothing in
    // that round.
    VehicleController* vehicle = present.empty() ? nullptr : present[random() % present.size()];
    const int action = int(random() % 8);
    SCOPED_TRACE(engine::Join(i, ": action ", action));
    if (action < 3) {
      // The result is ignored on purpose: with an empty inventory or a blocked cell nothing is
      // placed, and the sum must still be right. The offsets run from -4 to 4 on both axes.
      PutDown(Player::get()->Feet() + vec3(float(random() % 9) - 4, 0.5f, float(random() % 9) - 4));
    } else if (action == 3 && vehicle) {
      vehicle->OnDig();
    } else if (action == 4 && vehicle && random() % 2) {
      // Destroying a vehicle is the one action that lowers the expected sum. Digging it up must
      // move it into the inventory instead.
      vehicle->Owner().Get<Health>()->OnHit(1000);
      --all;
    } else if (action == 5 && vehicle) {
      vehicle->VehicleActivate();
      EXPECT_EQ(VehicleController::Driven(), vehicle);
    } else if (action == 6) {
      // At 300 units the vehicles are unloaded and InWorld() finds none. The way back must come
      // before the count below, which would otherwise miss them.
      VisitLand(300, 0);
      EXPECT_TRUE(InWorld().empty());
      VisitLand(0, 0);
    } else if (action == 7 && vehicle) {
      vehicle->VehicleActivate();
      Player::get()->Owner().Get<PlayerController>()->LeaveVehicle();
    }
    Pass(0.2);
    // This stops at the first wrong sum, because later rounds would only repeat the same error
    // under other actions.
    ASSERT_EQ(int(InWorld().size()) + InBag(), all);
  }
  // If no vehicle were left, the last rounds would have compared zero with zero and proved
  // nothing.
  EXPECT_GT(all, 0);
}

TEST_F(Owned, ASummonedVehicleSpawnsClearOfOthers) {
  // The ids 911, 912 and 913 give each template an item of its own. After the second one, id - 910
  // is 2, which is also the number of vehicles that must be there.
  int id = 910;
  for (const char* path :
       {"vehicles/Plane/Plane", "vehicles/Helicopter/Helicopter", "vehicles/Tank/Tank"}) {
    SCOPED_TRACE(path);
    Bag().AddCraftable(++id, 1);
    engine::Load<engine::Template>(path)->Prototype().Get<VehicleCraftable>()->OnUseAction(id);
    // Using the item also seats the player, so the new vehicle is the driven one. From the second
    // round on he is still in the previous vehicle when he summons the next.
    const auto* summoned = VehicleController::Driven();
    ASSERT_EQ(int(InWorld().size()), id - 910);
    for (const auto* other : InWorld()) {
      if (other == summoned) continue;
      EXPECT_GT(glm::distance(other->Owner().Position(), summoned->Owner().Position()), 2.5f);
    }
    Pass(2);
  }
}

TEST_F(Owned, AHelicopterIsOnlySummonedWhereItCanTakeOff) {
  constexpr int Id = 910, Stone = 5, Floor = 60;
  Bag().AddCraftable(Id, 1);
  auto& item = *engine::Load<engine::Template>("vehicles/Helicopter/Helicopter")
                    ->Prototype()
                    .Get<VehicleCraftable>();
  // A room of three by three cells, first with thin walls and then deep inside a rock
  for (const int rock : {2, 11}) {
    SCOPED_TRACE(rock);
    // The player waits at height 80 while the stone is put down, above even the larger rock, whose
    // top layer is at 72.
    Player::get()->SetDown({0, Floor + 20, 0});
    // The cells with x and z from -1 to 1 and y from 61 to 63 stay empty. For 2 this leaves a
    // shell one cell thick, from y 60 to 64. For 11 the room has ten cells of stone beside and
    // below it and nine above.
    for (int x = -rock; x <= rock; ++x)
      for (int z = -rock; z <= rock; ++z)
        for (int y = Floor - (rock > 2 ? 9 : 0); y <= Floor + (rock > 2 ? 12 : 4); ++y)
          Put(x, y, z,
              std::max(std::abs(x), std::abs(z)) < 2 && y > Floor && y < Floor + 4 ? 0 : Stone);
    Player::get()->SetDown({0, Floor + 1.3f, 0});
    Pass(0.5);
    item.OnUseAction(Id);
    Pass(0.1);
    const auto* helicopter = VehicleController::Driven();
    // Behind thin walls there is open space near enough for the helicopter, but inside the deep
    // rock nothing may be summoned.
    EXPECT_EQ(bool(helicopter), rock == 2);
    if (!helicopter) continue;
    const vec3 position = helicopter->Owner().Position();
    // The helicopter must be outside the shell: more than 4 units to the side, or above the
    // ceiling at 64.
    EXPECT_TRUE(std::max(std::abs(position.x), std::abs(position.z)) > 4 || position.y > Floor + 4);
    // If the player stayed seated, Driven() would still return this helicopter in the second
    // round, which expects null.
    VehicleController::Driven()->StopUsing();
  }
}

/// Walls are where cannons are of most use.
TEST_F(Owned, ACannonStandsOnTheBlockThatThePlayerAimsAt) {
  constexpr int Cannon = 680, Stone = 5, Y = 60;
  Player::get()->SetDown({0, Y + 1, 0});
  // A row of seven stones serves as the wall, and the cannon goes into the cell on top of the one
  // at x 1.
  for (int x = -3; x <= 3; ++x) Put(x, Y, 3, Stone);
  ASSERT_TRUE(
      Dunmarl::Voxel::PlaceBlock(Dunmarl::Engine::PositionToVoxelInfo(vec3(1, Y + 1, 3)), Cannon));
  // Two seconds are enough for a cannon without proper support to fall or slide away before its
  // position is compared.
  Pass(2);
  ASSERT_EQ(InWorld().size(), 1u);
  const vec3 position = InWorld()[0]->Owner().Position();
  EXPECT_LT(glm::distance(position, vec3(1, Y + 1.3f, 3)), 0.3f)
      << engine::Value<vec3>::Print(position);
}

TEST_F(Owned, SummoningBringsTheSameVehicleFromAnywhere) {
  engine::Resources::Mount(TestFolder + "/vehicles/content");
  constexpr int Id = 910;
  Bag().AddCraftable(Id, 1);
  auto& item =
      *engine::Load<engine::Template>("test-vehicles/kite")->Prototype().Get<VehicleCraftable>();
  // An ASSERT in here leaves only the lambda, not the test. The item must stay in the inventory
  // after use, as it stands for the vehicle and isn't spent.
  auto summon = [&] {
    item.OnUseAction(Id);
    Pass(0.2);
    ASSERT_EQ(InWorld().size(), 1u);
    EXPECT_TRUE(InWorld()[0]->isInUse());
    EXPECT_EQ(Bag().GetCraftableCount(Id), 1);
  };
  summon();
  // The odd value marks this vehicle. If a later summon made a new one, it wouldn't have 17 hit
  // points.
  InWorld()[0]->Owner().Get<Health>()->SetHp(17);
  InWorld()[0]->StopUsing();
  Pass(1);
  item.OnUseAction(Id);
  EXPECT_FALSE(InWorld()[0]->isInUse()) << "the cooldown is running";
  // This outlasts the cooldown that has just refused the second use, so the next summon is
  // allowed.
  Pass(20);

  VisitLand(300, 0);  // without the vehicle
  EXPECT_TRUE(InWorld().empty());
  summon();
  EXPECT_EQ(InWorld()[0]->Owner().Get<Health>()->hp(), 17);
  // Digging up takes the vehicle out of the world but must keep its state, since the next summon
  // expects the 17 hit points again.
  InWorld()[0]->OnDig();
  Pass(20);
  EXPECT_TRUE(InWorld().empty());
  summon();
  EXPECT_EQ(InWorld()[0]->Owner().Get<Health>()->hp(), 17);
  // Unlike digging up, wrecking is final: the item goes too, and the player who sat in the vehicle
  // must not stay attached to it.
  InWorld()[0]->Wreck();
  Pass(0.1);
  EXPECT_EQ(Bag().GetCraftableCount(Id), 0);
  EXPECT_FALSE(Player::get()->Carrier());
}

/// One vehicle is placed as a block, the other one is summoned.
TEST_F(Owned, ADistanceQuestCountsOnlyItsOwnKindOfVehicle) {
  auto& quests = Common::Managers::Manager::Get<QuestManager>();
  auto& crafting = CraftingCatalogue::get();
  // Quest targets are craftable ids, so the block id of the car is converted, while 506 is already
  // such an id.
  const int car = crafting.GetCraftableIdFromBlock(Car), plane = 506;
  auto& rules = quests.worldsQuests.rules;
  // With a single kind of quest left, the reroll below can't choose another one.
  std::erase_if(rules.kinds,
                [](auto& kind) { return kind.questType != QuestType::VehicleDistance; });
  ASSERT_EQ(rules.kinds.size(), 1u);
  rules.kinds[0].firstNumber = 0;
  // Allows one target only, rerolls the quest and returns a function that reads its progress. That
  // function holds a copy of the id, because the quest itself is gone when the lambda returns.
  auto startQuest = [&](int target) -> std::function<int()> {
    rules.targets = [=](ParameterType) { return std::vector{target}; };
    quests.ReRollWorldQuest();
    const Quest quest = quests.GetCurrentWorldQuests().at(0);
    EXPECT_EQ(quest.Target(), target);
    const std::string id = quest.GenerateWorldId();
    return [id] { return PlayerQuests::get().GetWorldQuestProgress(id); };
  };
  // Works for the car and the plane without any key: the driven vehicle is put 20 units above the
  // player's feet and left to itself for two seconds.
  auto drive = [] {
    VehicleController::Driven()->Owner().SetPosition(Player::get()->Feet() + engine::Up * 20.0f);
    Play::Pass(2);
  };
  Bag().AddToBlocks(Car, 1);
  // Tries the cells from x -4 to 4 in turn, as some may be blocked. The first success empties the
  // inventory and ends the loop.
  for (float x = -4; x < 5 && InBag() > 0; ++x) PutDown(Player::get()->Feet() + vec3(x, 0.5f, 3));
  Pass(0.2);
  ASSERT_EQ(InWorld().size(), 1u);
  InWorld()[0]->VehicleActivate();
  auto progress = startQuest(car);
  drive();
  EXPECT_GT(progress(), 5);
  // The player still drives the car, so the quest for the plane must stay at zero. Only the drive
  // after the plane was summoned may count.
  progress = startQuest(plane);
  drive();
  EXPECT_EQ(progress(), 0);
  Bag().AddCraftable(plane, 1);
  crafting.GetCraftable(plane)->CustomItem()->OnUseAction(plane);
  Pass(0.2);
  drive();
  EXPECT_GT(progress(), 5);
}

// Shared by two tests. The second one relies on there being ten entries: it gives them 1 to 10 hit
// points and expects the sum 55.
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
TEST_F(Owned, AVehicleIsKeptWhenItsDriverEntersAnotherWorld) {
  const std::string home = Worlds().GetLoadedWorld()->uniqueId;
  const std::string other = Worlds().AddNewUserWorld("Other");
  Do("drive vehicles/Car/Car");
  ASSERT_TRUE(VehicleController::Driven());
  Enter(other);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_TRUE(InWorld().empty());
  // The car must not follow its driver as an item either. It belongs to the world in which he left
  // it.
  EXPECT_EQ(InBag(), 0);
  Enter(home);
  VisitLand(0, 0);
  EXPECT_EQ(InWorld().size(), 1u);
  EXPECT_EQ(InBag(), 0);
}

/// The vehicle is in the air when the game is closed. The player must have room to stand
/// afterwards, and the vehicle must be there once, with its hit points.
TEST_F(Owned, AVehicleIsKeptWhenTheGameIsClosedWhileDriving) {
  // The vehicles of earlier rounds stay, and each gets its round number as hit points. After three
  // rounds the sum must be 1 + 2 + 3 = 6, so a vehicle with reset hit points shows even if the
  // count is right.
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
    // PlaceWithRoom returning the same position means that the player didn't have to be moved to
    // find room.
    EXPECT_EQ(Dunmarl::PlaceWithRoom(middle), middle);
    VisitLand(0, 0);
    const auto all = InWorld();
    ASSERT_EQ(all.size(), count);
    float hitPoints = 0;
    for (const auto* owned : all) hitPoints += owned->Owner().Get<Health>()->hp();
    EXPECT_EQ(hitPoints, float(count * (count + 1) / 2));
  }
}

void End(const std::string& reason) {
  // std::_Exit ends the process at once, without destructors or exit handlers, and the code 1
  // marks the failure.
  std::cout << reason << '\n';
  std::_Exit(1);
}

/// The game that the next test starts and kills again and again. It fails if a vehicle is missing
/// or there twice after a restart.
TEST(FleetVictim, DISABLED_LivesWithItsVehiclesUntilKilled) {
  // The variable is set by the test below before it starts this process.
  engine::Device::SetDataFolder(std::getenv("FLEET_FOLDER"));
  engine::Clock::UseSteppedTime();
  if (!engine::Store::Open()) End("Another game runs");
  Start();
  std::mt19937 random(NextSeed());
  // Only the first life builds the fleet. Later ones find the stored 1 and must get their vehicles
  // from the saved world.
  if (engine::Store::GetInt("test.fleet") == 0) {
    VisitLand(0, 0);
    float hitPoints = 0;
    for (const char* path : Fleet) {
      engine::Object* vehicle = engine::Instantiate(engine::Join("vehicles/", path));
      const vec3 offset(float(random() % 40) - 20, 2, float(random() % 40) - 20);
      vehicle->SetPosition(Dunmarl::PlaceWithRoom(Player::get()->Feet() + offset));
      vehicle->Get<Health>()->SetHp(++hitPoints);
      // These vehicles are made directly and not placed as blocks, so they are registered here as
      // placed objects before the world is saved.
      Dunmarl::PlacedObjects::get().RegisterTransform(*vehicle);
    }
    engine::Store::Set("test.fleet", 1);
    if (!Worlds().SaveWorldAndData()) End("Saving failed");
  }
  while (true) {
    VisitLand(0, 0);
    Pass(3);
    float hitPoints = 0;
    for (const auto* owned : InWorld()) hitPoints += owned->Owner().Get<Health>()->hp();
    if (InWorld().size() != std::size(Fleet) || hitPoints != 55)
      End(engine::Join(InWorld().size(), " vehicles with ", hitPoints, " hit points"));
    const char ready = 1;
    // The byte is sent after the check, so a life that misses a vehicle ends before it can report
    // that it is ready.
    if (write(3, &ready, 1) != 1) End("The test no longer reads the pipe");
    // Driving, jumping away and waiting for random times make the kill fall into different
    // moments. The check above guarantees that the index is in range.
    InWorld()[random() % std::size(Fleet)]->VehicleActivate();
    Pass(double(random() % 2));
    Do(engine::Join("go ", int(random() % 400), " 60 ", int(random() % 400)));
    Pass(double(random() % 8));
  }
}

struct KilledWithVehicles : StoreTest {};

TEST_F(KilledWithVehicles, EveryVehicleIsStoredExactlyOnce) {
  // The started game opens the same store and gives up if another one holds it, so this process
  // must let go of it first.
  engine::Store::Close();
  setenv("FLEET_FOLDER", folder.c_str(), 1);
  // The lives share one folder, so each starts from whatever the killed one before it had stored.
  for (int life = 0; life < Kills(); ++life)
    ASSERT_TRUE(LiveUntilKilled("FleetVictim.*", 300'000)) << "a vehicle was lost or duplicated";
}
}  // namespace
