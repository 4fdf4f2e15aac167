// Tests of the fair's strength tester, slot machine, healing tent and bumper cars.
#include "combat/health.h"
#include "engine/canvas/button.h"
#include "engine/graphics/camera.h"
#include "engine/input/devices.h"
#include "framework/config/translations_manager.h"
#include "interactive/interactive_object.h"
#include "interactive/pickups.h"
#include "minigames/fair/spinable_machine_state.h"
#include "player/inventory/player_data.h"
#include "player/inventory/tickets_manager.h"
#include "player/looks/player_graphic.h"
#include "player/movement/player_movement.h"
#include "player/player.h"
#include "ports/crafting.h"
#include "screens/play/gameplay_state_connector.h"
#include "screens/popups/toast_manager.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"

namespace {
using namespace Dunmarl;
using engine::vec3;

// Each test starts on a platform of 9 by 13 blocks at height 40, with the player on top of it at
// 41 and exactly 10 tickets. Machines go into the one cell at (0, 41, 4), so Set replaces whatever
// stood there, and Machine finds the current one by its position.
struct Fair : Play::GameTest {
  static constexpr int StrengthTester = 564, SlotMachine = 565, HealingTent = 566, Booth = 567,
                       Floor = 568;

  Fair() {
    Player::get()->SetDown({0, 60, 0});
    for (int x = -4; x <= 4; ++x)
      for (int z = -4; z <= 8; ++z) Play::Put(x, 40, z, 5);
    Player::get()->SetDown({0, 41, 0});
    Play::Pass(0.5);
    // The difference may be negative, so the count becomes 10 whatever the new world gave. Later
    // checks for 9 or 8 rely on it.
    tickets.AddTickets(10 - tickets.ownedTickets());
  }

  // The returned reference belongs to the object that is in the cell now. Once the cell is dug up
  // or set again, callers need a new lookup, which throws if no machine is there.
  InteractiveObject& Set(int block) {
    Play::Put(0, 41, 4, block);
    Play::Pass(0.2);
    return *Machine();
  }
  static InteractiveObject* Machine() {
    for (auto* machine : engine::FindAll<InteractiveObject>())
      if (distance(machine->Owner().Position(), vec3(0, 41, 4)) < 1) return machine;
    throw std::runtime_error("no machine");
  }
  // Confirms the fee by clicking each button named rightButton. Nothing is reported if there is no
  // such button, so callers check the result themselves, by the player being held or by the ticket
  // count.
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
  // The floor goes first, because the booth asks for no fee without one. A failed assertion leaves
  // this helper but not the calling test.
  void BeginRide() {
    LayFloor();
    Set(Booth).OnUse();
    Pay();
    ASSERT_TRUE(VehicleController::Driven());
  }
  static bool IsHeld() { return Player::get()->Carrier(); }
  /// Counts the pickups on the ground, without those that the new world had.
  std::size_t DroppedPickups() const {
    return engine::FindFirst<Pickups>()->Count() - initialPickups_;
  }
  /// Counts the resources that lie on the ground and those in the player's inventory.
  std::size_t Resources() const {
    // Adding both places makes the total independent of whether the player has already picked a
    // drop up.
    std::size_t count = DroppedPickups();
    for (int id : CraftingCatalogue::get().ResourceIds())
      count += PlayerData::get().playerItems.GetResourcesCount(id);
    return count;
  }
  // Initialized before the constructor's body runs, so it holds the count from before the platform
  // is built.
  const std::size_t initialPickups_ = engine::FindFirst<Pickups>()->Count();

  TicketsManager& tickets = Common::Managers::Manager::Get<TicketsManager>();
};

TEST_F(Fair, StrengthTesterRewardsAStrikeNearTheTopOnce) {
  auto& machine = Set(StrengthTester);
  machine.OnUse();
  Pay();
  ASSERT_TRUE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 9);
  const auto* light = engine::FindObject("light");
  // Waits until the light has risen to 1.591, which is 0.86 of 1.85, but for no more than 300
  // steps of 0.02 s, 6 s in all.
  for (int i = 0; i < 300 && light->LocalPosition().y < 0.86f * 1.85f; ++i) Play::Pass(0.02);
  machine.OnUse();
  machine.OnUse();  // pressed twice
  Play::Pass(1);
  EXPECT_EQ(DroppedPickups(), 3);
  Play::Pass(2);
  EXPECT_FALSE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 9);
}

// The first use costs a confirmed ticket (10 to 9). The second, from the same place, holds the
// player at once and takes a ticket without Pay (9 to 8). After he has been moved, a use no longer
// holds him, and the count stays at 8 because nobody confirms the fee.
TEST_F(Fair, MachineAsksForPaymentAgainOnlyAfterThePlayerWalkedAway) {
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

TEST_F(Fair, LeavingTheStrengthTesterKeepsThePaidStrike) {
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
  // No Pay here: the ticket from before still covers this use, so the count stays at 9.
  machine.OnUse();
  EXPECT_TRUE(IsHeld());
  EXPECT_EQ(tickets.ownedTickets(), 9);
}

TEST_F(Fair, DiggingUpAMachineReleasesThePlayer) {
  for (int block : {StrengthTester, SlotMachine}) {
    Set(block).OnUse();
    // The slot machine holds the player as soon as it is used and asks for its fee at the first
    // spin, so just the strength tester is paid here.
    if (block == StrengthTester) Pay();
    ASSERT_TRUE(IsHeld());
    Play::Put(0, 41, 4, 0);
    Play::Pass(0.2);
    EXPECT_FALSE(IsHeld());
    EXPECT_TRUE(States::GameplayStateConnector::Current()->jumpButton->Owner().Active());
  }
}

TEST_F(Fair, HealingTentHealsAndThenHasACooldown) {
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

TEST_F(Fair, BumperCarRideEndsWithThePlayerOnFoot) {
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
    // The first round waits 51 s, in which the ride must end by itself. The second looks after 5
    // s, when the ride must still be on although its booth is gone, and then the player gets out.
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

TEST_F(Fair, PlayerWhoEntersACarAtASlotMachineIsOnFootAfterLeavingTheCar) {
  Set(SlotMachine).OnUse();
  ASSERT_TRUE(IsHeld());
  Play::Do("drive vehicles/Car/Car");
  Play::Pass(0.5);
  VehicleController::Driven()->StopUsing();
  Play::Pass(0.5);
  EXPECT_FALSE(IsHeld());
}

TEST_F(Fair, BumperCarRideEndsWhenItsFloorIsDugUp) {
  BeginRide();
  // Digs 9 by 1 by 13 blocks from the corner (-4, 40, -4), exactly the cells of LayFloor.
  Play::Do("dig -4 40 -4 9 1 13");
  Play::Pass(2);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_FALSE(engine::FindObject("BumperCar"));
}

TEST_F(Fair, ComputerDrivenBumperCarsCollectResourcesButNoCoins) {
  const vec3 position(0, 42, 7);
  Pickups::Drop(ResourcePickup(8), position, vec3(0));
  Pickups::Drop(CoinPickup(5), position, vec3(0));
  Play::Pass(2);
  ASSERT_EQ(DroppedPickups(), 2);
  Pickups::Snatch(position - vec3(0, 1, 0), 1);
  EXPECT_EQ(DroppedPickups(), 1);
}

TEST_F(Fair, PlayerIsOnFootAfterClosingTheGameDuringARideOrASpin) {
  BeginRide();
  Play::Pass(3);
  CloseAndStart();
  Play::Pass(1);
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_FALSE(engine::FindObject("BumperCar"));
  EXPECT_LT(distance(Player::get()->Feet(), vec3(0, 41, 2)), 8);

  Set(SlotMachine).OnUse();
  ASSERT_TRUE(IsHeld());
  // Read while the machine still holds him: the place where he would stand on foot, and near which
  // he must be after the restart.
  const vec3 feet = Player::get()->Movement().PlaceOnFoot().position;
  CloseAndStart();
  Play::Pass(1);
  EXPECT_FALSE(IsHeld());
  EXPECT_LT(distance(Player::get()->Feet(), feet), 2);
}

TEST_F(Fair, BumperCarSteeringIsNotInvertedWhileItBouncesBack) {
  BeginRide();
  VehicleController& car = *VehicleController::Driven();
  // Switches off the cars with computer drivers, so that no bump from them changes the turn
  // measured below.
  for (auto* other : engine::FindAll<PlayerGraphic>())
    if (auto* body = other->Owner().GetInParents<engine::Body>(); body && other->isNPC)
      body->Owner().SetActive(false);
  engine::Devices::Press(engine::Key::D);
  for (int i = 0; i < 10; ++i) {
    // The backward speed is set anew before each of the 10 steps, so the car keeps moving
    // backwards for the whole 0.5 s. Holding D must nevertheless give a positive turn about y.
    car.body().SetVelocity(car.Owner().Forward() * -2.0f);
    Play::Pass(0.05);
  }
  engine::Devices::Release(engine::Key::D);
  EXPECT_GT(car.body().AngularVelocity().y, 0.2f);
}

TEST_F(Fair, BumperCarStaysOnItsFloorAndCanTurnAwayFromTheEdge) {
  BeginRide();
  const engine::Object& car = VehicleController::Driven()->Owner();
  for (int round = 0; round < 6; ++round) {
    Play::Do("hold W 4");
    const vec3 heading = car.Forward();
    Play::Do("hold W+D 0.8");
    // A dot product below 0.7 means that the heading changed by more than about 45 degrees.
    EXPECT_LT(dot(car.Forward(), heading), 0.7f) << "round " << round;
    ASSERT_GT(car.Position().y, 40.6f) << "round " << round;
  }
}

TEST_F(Fair, ABumperCarOutsideARideEarnsResourcesOnItsFloorOnly) {
  const std::size_t before = Resources();
  Play::Do("drive fair/bumper-car");
  // These 11 s without a floor must not count. On the floor, nothing may come within 9.5 s, but
  // exactly one resource by 11.5 s, so the interval has to lie between the two.
  Play::Pass(11);
  LayFloor();
  Play::Pass(9.5);
  EXPECT_EQ(Resources(), before);
  Play::Pass(2);
  EXPECT_EQ(Resources(), before + 1);
}

TEST_F(Fair, SlotMachineAnnouncesTheResultOfTheNewestSpin) {
  auto& machine = dynamic_cast<SpinableMachine&>(Set(SlotMachine));
  auto& reels = *machine.machine;
  reels.winType = WinType::AlwaysMax;
  reels.rewardsConfig.resourcesId.assign(6, {.rewardId = 8});
  // This use brings the player to the machine. Each use in the loop starts a spin, and the first
  // of them asks for the fee.
  machine.OnUse();
  for (int spin = 0; spin < 5; ++spin) {
    machine.OnUse();
    if (spin == 0) Pay();
    Play::Pass(0.5);
    EXPECT_TRUE(reels.slotsBlured[2]->Active());
    EXPECT_EQ(reels.slotsAnimators[2]->StateName(), "Spinning");
    for (int i = 0; i < 200 && reels.isSpinning(); ++i) Play::Pass(0.05);
    EXPECT_FALSE(reels.slotsBlured[2]->Active());
    const Toast& toast = *Play::Manager::Get<ToastManager>().toasterInstance();
    if (spin > 0 && !toast.showing()) continue;  // another notification delays it
    EXPECT_EQ(toast.Owner().GetInChildren<engine::Text>(engine::Search::All)->text,
              Common::Managers::TranslationsManager::GetText("slotmachine.win", "You've won!"));
  }
}

TEST_F(Fair, SlotMachineScreenSpinsForFreeAndMultipliesRewards) {
  auto& machine = dynamic_cast<SpinableMachine&>(Set(SlotMachine));
  auto& reels = *machine.machine;
  reels.winType = WinType::AlwaysMax;
  reels.rotateAxis = SpinableMachineController::RotateAxis::Z;
  machine.OnUse();
  auto start = std::make_shared<States::SpinableMachineStateStartParameter>();
  start->machine = machine;
  start->machineController = reels;
  Play::Manager::Get<Play::StateMachineManager>().PushState<States::SpinableMachineState>(start);
  Play::Pass(0.2);
  const std::size_t before = Resources();
  using enum RewardSettings::RewardType;
  // The first spin wins just a multiplier, which has to be kept for the next reward: 3 * 8 = 24
  // more resources after the second spin.
  for (const RewardSettings& reward : {RewardSettings{Multiplier, 3}, {Resource, 8}}) {
    reels.rewardsConfig.resourcesId.assign(6, reward);
    Play::Do("press spin");
    Play::Do("hold Escape 0.1");
    Play::Pass(2.2);
    ASSERT_EQ(Play::Do("screen"), "States.SpinableMachineState") << "not left during a spin";
    // A turn about z leaves the forward direction alone, so its z stays 1. A reel turned about x
    // or y could stop tilted away from it.
    EXPECT_NEAR((reels.slotsReal[0]->LocalRotation() * engine::Forward).z, 1, 0.001f);
  }
  EXPECT_EQ(Resources(), before + 3 * 8);
  EXPECT_EQ(tickets.ownedTickets(), 10);
  Play::Do("hold Escape 0.1");
  Play::Pass(0.2);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_FALSE(IsHeld());
}

TEST(Slots, WinRatesMatchTheChancesShownToThePlayer) {
  const RewardsConfig rewards{.resourcesId = {{}, {}, {}, {}, {}, {}},
                              .rewardsStepsAlwaysMax = {3, 8},
                              .rewardsStepsOther = {{2, 2}, {3, 8}}};
  const struct {
    WinType mode;
    int reels, wins, fullRows;  // of 10,000 spins
  } machines[] = {{WinType::Random, 3, 2500, 1500},
                  {WinType::Random, 5, 2500, 1000},
                  {WinType::AlwaysMin, 3, 10000, 5000},
                  {WinType::AlwaysMax, 3, 10000, 10000}};
  for (const auto& machine : machines) {
    int wins = 0, full = 0;
    for (int i = 0; i < 10000; ++i) {
      const SpinResult spin = RandomSlots(rewards, machine.mode, machine.reels);
      wins += spin.win;
      full += spin.count == machine.reels;
      // A spin wins exactly when two neighbouring reels show the same symbol. For a win, the
      // reported count must also equal the number of reels with the winning symbol.
      ASSERT_EQ(std::ranges::adjacent_find(spin.symbols) != spin.symbols.end(), spin.win);
      ASSERT_TRUE(std::ranges::count(spin.symbols, spin.symbol) == spin.count || !spin.win);
    }
    // The standard deviation of such a count is at most 50 in 10,000 spins, so 200 allows four of
    // them. The computed chances have no such noise and may differ by just 1 in 10,000.
    EXPECT_NEAR(wins, machine.wins, 200);
    EXPECT_NEAR(full, machine.fullRows, 200);
    const SpinChances chances = ChancesOf(rewards, machine.mode, machine.reels);
    EXPECT_NEAR(chances.win * 10000, machine.wins, 1);
    EXPECT_NEAR(chances.fullRow * 10000, machine.fullRows, 1);
  }
}
}  // namespace
