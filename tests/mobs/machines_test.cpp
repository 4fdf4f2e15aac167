// The enemy's tank, plane and gun emplacement.
#include "combat/weapons/armed_player.h"
#include "mobs/army/ai_plane_controller.h"
#include "mobs/army/tank_enemy.h"
#include "mobs/spawning/mobs_manager.h"
#include "options/global_settings.h"
#include "player/player.h"
#include "tests/worlds/play.h"
#include "vehicles/vehicle_controller.h"

namespace {
using engine::vec3;

/// Puts the player on a long stone floor high above the terrain.
struct MachinesTest : Play::StoreTest {
  // Floor is the y of the blocks' centres. Edge leaves room for the enemies, which start at z = 30
  // or 31.
  static constexpr int Floor = 60, Stone = 5, Earth = 1, Edge = 34;
  MachinesTest() {
    Play::Start("monster-nights");
    // The player goes to the place first and time passes before blocks are put there. He is set
    // down a second time below, when there is a floor to stand on.
    engine::FindTagged("Player")->SetPosition({0, Floor + 3, 0});
    Play::Pass(1);
    for (int x = -6; x <= 6; ++x)
      for (int z = -6; z <= Edge; ++z) Play::Put(x, Floor, z, Stone);
    player = Player::get();
    health = player->Owner().Get<Health>();
    player->SetDown(At(0, 0), 0);
    GlobalSettings::SetMode(GlobalSettings::MovingMode::WALKING);
    Play::Pass(0.5);
  }
  // Turns a place on the floor into a position for feet: the upper face of blocks centred at 60 is
  // at 60.5.
  static vec3 At(float x, float z) { return {x, Floor + 0.5f, z}; }
  static EnemyMob& SpawnEnemy(const std::string& kind, vec3 feet) {
    // The cast isn't checked, so the kind must name a mob that is an EnemyMob. The reference ends
    // with the mob's object, which some tests destroy themselves.
    return *static_cast<EnemyMob*>(
        MobsManager::get()->Spawn({.kind = MobsContainer::GetMobByName(kind), .position = feet}));
  }
  engine::Ref<Player> player;
  engine::Ref<Health> health;
};

TEST_F(MachinesTest, MachinesHitAPlayerOnFootAndHisVehicle) {
  // Runs six cases, each machine against a player on foot, in a tank and in a boat. A case has to
  // clear away its enemy and vehicle, because the next one starts in the same world.
  for (const std::string machine : {"EnemyTank", "EnemyPlane"})
    for (const std::string vehicle : {"", "vehicles/Tank/Tank", "vehicles/MotorBoat/MotorBoat"}) {
      player->SetDown(At(0, 0), 0);
      if (!vehicle.empty()) Play::Do("drive " + vehicle);
      Play::Pass(0.5);
      const engine::Object* driven = Combat::PlayersVehicle();
      ASSERT_EQ(driven != nullptr, !vehicle.empty());
      // In a vehicle the damage is expected on the vehicle's Health, not on the player's.
      auto& target = driven ? *driven->Get<Health>() : *health;
      target.maxHp = 100;
      target.SetHp(100);
      EnemyMob& enemy = SpawnEnemy(machine, At(0, 30));
      // Ends at the first damage, so a quick machine doesn't cost the full 60 steps. The
      // comparison with exactly 100 works because the health was set to that value just before.
      for (int i = 0; i < 60 && target.hp() == 100; ++i) Play::Pass(1);
      EXPECT_LT(target.hp(), 100) << machine << " against "
                                  << (driven ? vehicle : "a player on foot");
      engine::DestroyNow(&enemy.Owner());
      Play::Pass(3);  // until all shots have landed
      // Without this the player would still be driving when the plane's first case begins, which
      // requires that he is on foot.
      if (driven) VehicleController::Driven()->OnVehicleDestroy();
      Play::Pass(0.5);
    }
}

TEST_F(MachinesTest, TheTankClimbsABlockAndBlastsThroughAWall) {
  health->invulnerability = true;
  // The step at z = 26 and the wall at z = 10 span the whole width of the floor, so the tank can't
  // drive around them on its way from z = 31 to the player at 0.
  for (int x = -6; x <= 6; ++x) {
    Play::Put(x, Floor + 1, 26, Stone);
    for (int y = 1; y <= 4; ++y) Play::Put(x, Floor + y, 10, Earth);
  }
  EnemyMob& tank = SpawnEnemy("EnemyTank", At(0, 31));
  // Waits at most 40 * 0.5 = 20 for the tank to get past z = 24, which is clearly beyond the step.
  for (int i = 0; i < 40 && tank.groundPosition().z > 24; ++i) Play::Pass(0.5);
  EXPECT_LT(tank.groundPosition().z, 24) << "the tank didn't climb the step";
  int hits = 0;
  // Counts from here on, while the wall still separates the two. The player is invulnerable, so
  // the test needs the event of a hit and can't look for lost health.
  health->onHitAction.Add(*player, [&](vec3) { ++hits; });
  for (int i = 0; i < 60 && hits == 0; ++i) Play::Pass(0.5);
  EXPECT_GT(hits, 0) << "the tank didn't get through the wall";
}

TEST_F(MachinesTest, ThePlaneStaysNearThePlayerAndAboveTheTerrain) {
  health->invulnerability = true;
  auto& plane = SpawnEnemy("EnemyPlane", At(0, 30));
  // Among hills, and far away from them
  for (const vec3 position : {vec3(60, 60, 60), vec3(-300, 60, 200)}) {
    Play::Do(engine::Join("go ", position.x, " ", position.y, " ", position.z));
    // The second place is about 386 units from the first, and this is all the time the plane gets
    // to be near the player again.
    Play::Pass(6);
    vec3 before = plane.groundPosition();
    for (int i = 0; i < 120; ++i) {
      Play::Pass(0.5);
      // The distance to the player is measured without height, while the movement since the last
      // step is measured in all directions. More than 3 units per half step rule out a plane that
      // hangs in the air or is stuck.
      const vec3 here = plane.groundPosition(), offset = here - player->Feet();
      ASSERT_LT(std::hypot(offset.x, offset.z), 70) << i;
      ASSERT_GT(glm::distance(here, before), 3) << "the plane stopped: " << i;
      // Where no land is found there is no height to compare with, so only the other two checks
      // apply.
      if (const auto land = Autopilot::TopOfLand(here)) {
        ASSERT_GT(here.y, *land + 1) << i;
      }
      before = here;
    }
  }
}

TEST_F(MachinesTest, AnIdlePlaneStartsToPatrolAndTracksItsTarget) {
  using Plane = AIPlaneController;
  health->invulnerability = true;
  auto& plane = static_cast<Plane&>(SpawnEnemy("EnemyPlane", At(0, 30)));
  plane.attackRange = 100;
  Play::Pass(1);
  EXPECT_EQ(plane.targetHavior(), Plane::TargetBehavior::Static);
  // Forces the state and puts the plane 55 units ahead and 20 up, turned back towards the player.
  // That is about 58.5 units away, within the attackRange of 100 set above.
  plane.AIstate = Plane::AIState::Idle;
  plane.Owner().SetPosition(At(0, 55) + 20.0f * engine::Up);
  plane.Owner().SetAngles({0, 180, 0});
  Play::Pass(0.1);
  // The player hasn't moved yet, so the plane must still be idle; the change has to come during
  // the second in which he walks.
  EXPECT_EQ(plane.AIstate, Plane::AIState::Idle);
  Play::Do("hold W 1");
  EXPECT_EQ(plane.AIstate, Plane::AIState::Patrol);
  EXPECT_EQ(plane.targetHavior(), Plane::TargetBehavior::Moving);
}

struct ManualFlight : EngineTest {
  ManualFlight() {
    // Gravity is off, so a change of speed or height comes from the controls. The landing test
    // switches it on again.
    plane.Add<engine::Body>().useGravity = false;
    flight = plane.Add<FlightSystem>();
    // The component's model is the object it sits on, so the tests can read the attitude directly
    // from the plane.
    flight->model = plane;
    Pass(0.2);
  }
  engine::Object& plane = engine::CreateObject("plane");
  engine::Ref<FlightSystem> flight;
};

TEST_F(ManualFlight, ThePlaneFollowsTheControls) {
  EXPECT_FLOAT_EQ(flight->VelocitySpeed(), 100);
  flight->AxisControl(0, -1);
  Pass(1);
  // The upward part of the direction is the sine of the pitch, and sin 30° = 0.5. The tolerance of
  // 0.01 is about 0.7 degrees.
  EXPECT_NEAR(plane.Forward().y, 0.5f, 0.01f) << "the pitch is limited to 30 degrees";
  flight->AxisControl(0, 0);
  flight->SimpleControl = flight->FixedX = flight->FixedZ = true;
  // The controls are given anew before each of the 150 steps of 0.02, three seconds in all. In
  // that time the speed must rise from 100 by between 5 and 10, and the pitch left from the climb
  // must vanish.
  for (int i = 0; i < 150; ++i) {
    flight->TurnControl(1);
    flight->SpeedUp();
    Pass(0.02);
  }
  EXPECT_NEAR(plane.Forward().y, 0, 0.05f);
  // The angle has a sign, so a turn to the wrong side fails as well as one that is too small.
  EXPECT_GT(FlightSystem::SignedAngleBetween(engine::Forward, plane.Forward(), engine::Up), 10);
  EXPECT_GT(flight->VelocitySpeed(), 105);
  EXPECT_LT(flight->VelocitySpeed(), 110);
}

TEST_F(ManualFlight, LandingLevelsThePlaneAndSlowsItDown) {
  // Tilts the plane briefly and lets go of the controls, so that it is Landing that has to level
  // it.
  flight->AxisControl(1, 1);
  Pass(0.2);
  flight->AxisControl(0, 0);
  plane.Get<engine::Body>()->useGravity = true;
  for (int i = 0; i < 300; ++i) {
    flight->Landing();
    Frame();
  }
  // An upward part of 0.99 allows a tilt of about 8 degrees.
  EXPECT_GT(plane.Up().y, 0.99f);
  EXPECT_LT(flight->VelocitySpeed(), 25);
  // With gravity on, a plane that merely dropped would be far faster than this after 300 frames.
  EXPECT_GT(plane.Get<engine::Body>()->Velocity().y, -1);
}

TEST_F(MachinesTest, ADestroyedMachineLosesItsCrewBeforeItExplodes) {
  health->invulnerability = true;
  for (const std::string machine : {"EnemyTank", "EnemyPlane", "StationaryEnemy"}) {
    // A Ref turns false when its object is destroyed. The checks below use this to tell a wreck
    // that still exists from one that is gone.
    const engine::Ref<engine::Object> destroyed = SpawnEnemy(machine, At(0, 30)).Owner();
    Play::Pass(5);
    // Read after the machine has moved for a while and just before the hit, so the plane's fall is
    // measured from its height in flight.
    const float height = destroyed->Position().y;
    destroyed->Get<Health>()->OnHit(1000);
    Play::Pass(0.2);
    ASSERT_TRUE(destroyed) << machine << " exploded at once";
    // A machine without a child of this name skips the check.
    if (const engine::Object* crew = destroyed->Find("crew")) {
      EXPECT_FALSE(crew->Active()) << machine;
    }
    if (machine == "EnemyPlane") {
      Play::Pass(1);
      EXPECT_LT(destroyed->Position().y, height - 3) << "the plane doesn't fall";
    }
    Play::Pass(6);
    EXPECT_FALSE(destroyed) << machine;
  }
}
}  // namespace
