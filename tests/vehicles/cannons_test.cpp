// Armed vehicles in the running game, used with mouse and keys.
#include "combat/weapons/armed_player.h"
#include "combat/weapons/tank_cannon.h"
#include "engine/bodies/body.h"
#include "options/global_settings.h"
#include "player/input/mouse_look_controller.h"
#include "player/player.h"
#include "tests/vehicles/vehicle_name.h"
#include "tests/worlds/play.h"
#include "vehicles/air/plane_controller.h"

namespace {
using engine::vec3;

/// Puts the player into a vehicle on a stone floor high above the terrain, looking along z.
struct Cannons : Play::StoreTest, testing::WithParamInterface<std::string> {
  static constexpr int Floor = 60, Stone = 5;
  Cannons() {
    Play::Start("monster-nights");
    // The player waits above the place where the floor is about to be built, and is set down on it
    // afterwards.
    engine::FindTagged("Player")->SetPosition({0, Floor + 3, 0});
    for (int x = -4; x <= 4; ++x)
      for (int z = -6; z <= 36; ++z) Play::Put(x, Floor, z, Stone);
    // Cells are centred on whole numbers, so the top of the floor is at Floor + 0.5.
    Player::get()->SetDown({0, Floor + 0.5f, -4}, 0);
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Play::Pass(1);
    Play::Do(engine::Join("drive ", GetParam()));
    Play::Pass(2);
    // This is null if the drive command put nobody at the wheel, so the tests assert the vehicle
    // before they use it.
    vehicle = VehicleController::Driven();
  }
  // The target is a box two units high whose centre is one unit above its origin, so it stands on
  // the floor. Its body is kinematic, so neither gravity nor a push moves it.
  static Health& PutTarget(float x, float z) {
    engine::Object& target = engine::CreateObject("target");
    target.SetPosition({x, Floor + 0.5f, z});
    target.Add<engine::Body>().kinematic = true;
    auto& box = target.Add<engine::BoxCollider>();
    box.center = {0, 1, 0};
    box.size = {1, 2, 1};
    auto& health = target.Add<Health>();
    health.maxHp = 20;
    health.SetHp(20);
    return health;
  }
  /// Turns the view until the point is in the middle of the screen.
  static void LookAt(vec3 point) {
    auto* look = Player::get()->Owner().GetInChildren<GameUI::MouseLookController>();
    // One correction isn't enough, because the point from which the player aims can move while the
    // view turns. Each round measures the remaining error afresh, and then lets the game run so
    // that the view follows.
    for (int i = 0; i < 6; ++i) {
      const Aim aim = Aim::OfPlayer();
      const vec3 wanted = engine::ToEuler(engine::LookRotation(point - aim.from)),
                 now = engine::ToEuler(engine::LookRotation(aim.direction));
      // The remainder picks the shorter way round: from 10 to 350 degrees the difference of 340
      // becomes -20. The pitch is subtracted the other way about, because Turn counts it in the
      // opposite direction to the Euler angle.
      look->Turn(
          {std::remainder(wanted.y - now.y, 360.0f), std::remainder(now.x - wanted.x, 360.0f)});
      Play::Pass(0.3);
    }
  }
  engine::Ref<VehicleController> vehicle;
};

TEST_P(Cannons, HitWhatThePlayerAimsAt) {
  ASSERT_TRUE(vehicle);
  // The second target stands off the line of fire and shows that a hit doesn't spread across the
  // floor.
  Health &target = PutTarget(2, 28), &beside = PutTarget(-4, 20);
  LookAt({2, Floor + 1.5f, 28});
  Play::Pass(1.5);
  Play::Do("hold MouseLeft 0.1");
  EXPECT_EQ(target.hp(), 20) << "the shell is still flying";
  Play::Pass(1);
  EXPECT_LT(target.hp(), 18);
  EXPECT_EQ(beside.hp(), 20);
  // The vehicle must not be hurt by its own shell.
  EXPECT_EQ(vehicle->Owner().Get<Health>()->hp(), vehicle->Owner().Get<Health>()->maxHp);
}

/// A shell flies for half a second, so the player has to aim ahead of a target that moves sideways.
TEST_P(Cannons, HitAMovingTargetIfThePlayerAimsAheadOfIt) {
  ASSERT_TRUE(vehicle);
  constexpr float Speed = 3, Distance = 28, AimX = 2;
  Health& target = PutTarget(-12, Distance);
  for (int x = -4; x <= 4; ++x)  // a wall behind the target, for the player to aim at
    for (int y = 1; y <= 4; ++y) Play::Put(x, Floor + y, int(Distance) + 2, Stone);
  LookAt({AimX, Floor + 1.2f, Distance});
  Play::Pass(1.5);
  // This reckons with 50 units a second for the shell. A vehicle at z = -4 gives 32 / 50 = 0.64
  // seconds.
  const float flight = (Distance - vehicle->Owner().Position().z) / 50;
  bool shot = false;
  // The target moves 0.06 units in a step of 0.02 seconds, which is 3 units a second. With a
  // flight of 0.64 seconds it covers 1.92 units meanwhile, so the shot is due once x reaches 0.08.
  // The start lies two units further back than one flight's distance, and the loop runs on past
  // the aim so that the shell can arrive.
  for (float x = -Speed * flight - 2; x < AimX + 6; x += Speed * 0.02f) {
    target.Owner().Get<engine::Body>()->MovePosition({x, Floor + 0.5f, Distance});
    if (!shot && x + Speed * flight >= AimX) {
      shot = true;
      Play::Do("hold MouseLeft 0.1");
    } else {
      // Both arguments are equal, so this runs a single frame.
      engine::Loop::Run(0.02, 0.02);
    }
  }
  EXPECT_LT(target.hp(), 20);
}

TEST_P(Cannons, DontShootThroughWalls) {
  ASSERT_TRUE(vehicle);
  Health& target = PutTarget(0, 28);
  // The aim is taken before the wall exists. Otherwise the wall would be what the player looks at,
  // and the muzzle would not yet be where it is when the shot falls.
  LookAt({0, Floor + 1.5f, 28});
  Play::Pass(1.5);
  // Build a wall around the end of the barrel.
  const vec3 muzzle = vehicle->Owner().Find("Muzzle")->Position();
  // Rounding finds the layer of cells that contains the muzzle, so the end of the barrel is inside
  // the stone and a shell can't simply start in front of the wall.
  const int wall = int(std::lround(muzzle.z));
  for (int x = -4; x <= 4; ++x)
    for (int y = 1; y <= 6; ++y) Play::Put(x, Floor + y, wall, Stone);
  Play::Pass(0.3);
  Play::Do("hold MouseLeft 0.1");
  Play::Pass(1.2);
  EXPECT_EQ(target.hp(), 20);
}

TEST_P(Cannons, TheVehicleIsHitInsteadOfItsDriverAndItsDestructionDisarmsHim) {
  ASSERT_TRUE(vehicle);
  auto& armed = *ArmedPlayer::get();
  EXPECT_TRUE(engine::As<TankCannon>(armed.weapon()));
  EXPECT_TRUE(Combat::IsPlayer(vehicle->Owner())) << "the vehicle counts as the player";
  auto& own = *Player::get()->Owner().Get<Health>();
  // While he drives, a hit on the player himself takes nothing from his health.
  own.OnHit(3);
  EXPECT_EQ(own.hp(), own.maxHp);
  vehicle->Owner().Get<Health>()->OnHit(1000);
  Play::Pass(0.3);
  // The popup is open in this case, so the checks for a player on foot below don't apply.
  if (engine::As<PlaneController>(vehicle.Get())) {  // a crashed plane offers a respawn
    EXPECT_EQ(Play::Do("screen"), "States.AdForRespawnState");
    return;
  }
  EXPECT_FALSE(VehicleController::Driven());
  EXPECT_FALSE(armed.weapon());
  own.OnHit(1);
  EXPECT_LT(own.hp(), own.maxHp) << "on foot the player can be hurt again";
}

INSTANTIATE_TEST_SUITE_P(All, Cannons,
                         testing::Values("vehicles/Tank/Tank", "vehicles/Cannon/Cannon",
                                         "vehicles/TankMark/TankMark",
                                         "vehicles/DartPlane/DartPlane",
                                         "vehicles/DartHelicopter/DartHelicopter"),
                         [](const auto& row) { return VehicleName(row.param); });

// A fixture type of its own gives these tests their own list of vehicles, so they don't run for
// the rows of Cannons.
struct TwinTank : Cannons {};
TEST_P(TwinTank, ShootsForwardsAndBackwardsWithOneCannonEach) {
  ASSERT_TRUE(vehicle);
  // Both targets are placed relative to the vehicle. The rear one hangs beyond the end of the
  // floor, which is fine for a kinematic body.
  const float z = vehicle->Owner().Position().z;
  for (const float distance : {26.0f, -26.0f}) {
    Health& target = PutTarget(0, z + distance);
    LookAt({0, Floor + 1.5f, z + distance});
    Play::Pass(1.5);
    EXPECT_EQ(ArmedPlayer::get()->weapon()->ammo().max, 1);
    Play::Do("hold MouseLeft 0.1");
    Play::Pass(1);
    EXPECT_LT(target.hp(), 18) << distance;
  }
}
TEST_P(TwinTank, TheOrbitCameraTurnsWithTheTank) {
  ASSERT_TRUE(vehicle);
  // The view first points to the vehicle's right, along x.
  LookAt(vehicle->Owner().Position() + vec3(20, 0, 0));
  Play::Do("hold D 0.8");
  Play::Pass(1);
  EXPECT_GT(vehicle->Owner().Forward().x, 0.5f);
  // The tank has turned by more than 30 degrees here, as Forward().x is above 0.5. A camera that
  // kept its direction in the world would give at most cos 30 = 0.87, so 0.95 is reached only if
  // it turned along.
  EXPECT_GT(glm::dot(Aim::OfPlayer().direction, vehicle->Owner().Right()), 0.95f);
}
INSTANTIATE_TEST_SUITE_P(One, TwinTank, testing::Values("vehicles/TankMark/TankMark"),
                         [](const auto& row) { return VehicleName(row.param); });
}  // namespace
