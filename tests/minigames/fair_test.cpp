// The machines of the fair.
#include "combat/health.h"
#include "engine/canvas/button.h"
#include "engine/graphics/camera.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "minigames/fair/slots.h"
#include "player/inventory/tickets_manager.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "screens/play/gameplay_state_connector.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

struct Fair : Play::GameTest {
  static constexpr int StrengthTester = 564, SlotMachine = 565, HealingTent = 566, Booth = 567,
                       Floor = 568;

  Fair() {
    Player::get()->SetDown({0, 60, 0});
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Play::Put(x, 40, z, 5);
    Player::get()->SetDown({0, 41, 0});
    Play::Pass(0.5);
    tickets.AddTickets(10 - tickets.ownedTickets());
  }

  InteractiveObject& Set(int block) {
    Play::Put(0, 41, 4, block);
    Play::Pass(0.2);
    return *Machine();
  }
  static InteractiveObject* Machine() {
    for (auto* one : engine::FindAll<InteractiveObject>())
      if (distance(one->Owner().Position(), vec3(0, 41, 4)) < 1) return one;
    throw std::runtime_error("no machine");
  }
  static void Pay() {
    Play::Pass(0.5);
    for (auto* button : engine::FindAll<engine::Button>())
      if (button->Owner().Name() == "rightButton") button->Click();
    Play::Pass(0.1);
  }
  static void LayFloor() {
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Play::Put(x, 40, z, Floor);
  }
  void BeginRide() {
    LayFloor();
    Set(Booth).OnUse();
    Pay();
    ASSERT_TRUE(VehicleController::Driven());
  }
  static bool IsHeld() { return Player::get()->Carrier(); }
  /// Besides what the world has from the beginning.
  std::size_t Lying() const { return engine::FindFirst<Pickups>()->Count() - worldsOwn_; }
  const std::size_t worldsOwn_ = engine::FindFirst<Pickups>()->Count();

  TicketsManager& tickets = Common::Managers::Manager::Get<TicketsManager>();
};

TEST_F(Fair, WhoStrikesNearTheTopWinsOnce) {
  auto& machine = Set(StrengthTester);
  machine.OnUse();
  Pay();
  ASSERT_TRUE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 9);
  const auto* light = engine::FindObject("light");
  for (int i = 0; i < 300 && light->LocalPosition().y < 0.86f * 1.85f; ++i) Play::Pass(0.02);
  machine.OnUse();
  machine.OnUse();  // pressed twice
  Play::Pass(1);
  EXPECT_EQ(Lying(), 3);
  Play::Pass(2);
  EXPECT_FALSE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 9);
}

TEST_F(Fair, WhoStaysAtAMachineIsAskedOnce) {
  auto& machine = Set(StrengthTester);
  auto strike = [&] {
    machine.OnUse();
    Play::Pass(3);
  };
  machine.OnUse();
  Pay();
  strike();
  ASSERT_FALSE(IsHeld());
  machine.OnUse();
  EXPECT_TRUE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 8);
  strike();
  Player::get()->SetDown({2, 41, 0});
  machine.OnUse();
  EXPECT_FALSE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 8);
}

TEST_F(Fair, WhoLeavesWithoutAStrikeHasItStill) {
  auto& machine = Set(StrengthTester);
  machine.OnUse();
  Pay();
  const auto& back =
      States::GameplayStateConnector::Current()->Get(GameplayActionButton::RETURN_BUTTON);
  EXPECT_TRUE(back.Shown());
  back.clicked();
  Play::Pass(0.1);
  EXPECT_FALSE(IsHeld());
  EXPECT_FALSE(back.Shown());
  machine.OnUse();
  EXPECT_TRUE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 9);
}

TEST_F(Fair, AMachineThatIsDugUpLetsThePlayerGo) {
  for (int block : {StrengthTester, SlotMachine}) {
    Set(block).OnUse();
    if (block == StrengthTester) Pay();
    ASSERT_TRUE(IsHeld());
    Play::Put(0, 41, 4, 0);
    Play::Pass(0.2);
    EXPECT_FALSE(IsHeld());
    EXPECT_TRUE(States::GameplayStateConnector::Current()->jumpButton->Owner().Active());
  }
}

TEST_F(Fair, ATentHealsAndRests) {
  auto& health = Player::get()->Owner().GetOrAdd<Health>();
  health.SetHp(1);
  auto& tent = Set(HealingTent);
  tent.OnUse();
  EXPECT_EQ(health.hp(), health.maxHp);
  health.SetHp(1);
  tent.OnUse();
  EXPECT_EQ(health.hp(), 1);
  Play::Pass(31);
  tent.OnUse();
  EXPECT_EQ(health.hp(), health.maxHp);
}

TEST_F(Fair, ARideOfBumperCarsEndsOnThePlayersFeet) {
  auto& booth = Set(Booth);
  booth.OnUse();
  Play::Pass(0.2);
  EXPECT_TRUE(States::IsPlaying()) << "no fee without a floor";
  LayFloor();
  Play::Pass(0.2);
  for (bool leaves : {false, true}) {
    const int tickets = this->tickets.ownedTickets();
    Machine()->OnUse();
    Pay();
    ASSERT_TRUE(VehicleController::Driven());
    EXPECT_EQ(this->tickets.ownedTickets(), tickets - 1);
    Machine()->OnUse();      // in the middle of a ride
    Play::Put(0, 41, 4, 0);  // and dug up
    Play::Pass(leaves ? 5 : 51);
    EXPECT_EQ(VehicleController::Driven() != nullptr, leaves);
    if (leaves) VehicleController::Driven()->StopUsing();
    Play::Pass(0.5);
    EXPECT_FALSE(IsHeld());
    EXPECT_FALSE(engine::FindObject("BumperCar"));
    EXPECT_GT(Player::get()->Feet().y, 40);
    Set(Booth);
  }
}

TEST_F(Fair, WhoIsCalledAwayToDriveStandsOnHisFeetAfterwards) {
  Set(SlotMachine).OnUse();
  ASSERT_TRUE(IsHeld());
  Play::Do("drive vehicles/Car/Car");
  Play::Pass(0.5);
  VehicleController::Driven()->StopUsing();
  Play::Pass(0.5);
  EXPECT_FALSE(IsHeld());
}

TEST_F(Fair, ARideEndsWithItsFloor) {
  BeginRide();
  Play::Do("dig -4 40 -4 9 1 13");
  Play::Pass(2);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_FALSE(engine::FindObject("BumperCar"));
}

TEST_F(Fair, OtherCarsSnatchResourcesAndNothingElse) {
  const vec3 place(0, 42, 7);
  Pickups::Drop(ResourcePickup(8), place, vec3(0));
  Pickups::Drop(CoinPickup(5), place, vec3(0));
  Play::Pass(2);
  ASSERT_EQ(Lying(), 2);
  Pickups::Snatch(place - vec3(0, 1, 0), 1);
  EXPECT_EQ(Lying(), 1);
}

TEST_F(Fair, WhoClosesTheGameInTheMiddleComesBackOnHisFeet) {
  BeginRide();
  Play::Pass(3);
  CloseAndStart();
  Play::Pass(1);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_FALSE(engine::FindObject("BumperCar"));
  EXPECT_LT(distance(Player::get()->Feet(), vec3(0, 41, 2)), 8);

  Set(SlotMachine).OnUse();
  ASSERT_TRUE(IsHeld());
  const vec3 feet = Player::get()->Movement().PlaceOnFoot().position;
  CloseAndStart();
  Play::Pass(1);
  EXPECT_FALSE(IsHeld());
  EXPECT_LT(distance(Player::get()->Feet(), feet), 2);
}

TEST(Slots, LuckIsAsTheMachineSays) {
  const RewardsConfig rewards{.resourcesId = {{}, {}, {}, {}, {}, {}},
                              .rewardsStepsAlwaysMax = {3, 8},
                              .rewardsStepsOther = {{2, 2}, {3, 8}}};
  int wins = 0, full = 0;
  for (int i = 0; i < 10000; ++i) {
    const Spin spin = RandomSlots(rewards, WinType::Random, 3);
    wins += spin.win;
    full += spin.count == 3;
    const bool pair = spin.symbols[0] == spin.symbols[1] || spin.symbols[1] == spin.symbols[2];
    ASSERT_EQ(pair, spin.win);
    ASSERT_EQ(std::ranges::count(spin.symbols, spin.symbol) == spin.count || !spin.win, true);
  }
  EXPECT_NEAR(wins, 2500, 200);
  EXPECT_NEAR(full, 500 + 1000, 200);  // half of the rows of two or three are full, too
}
}  // namespace
