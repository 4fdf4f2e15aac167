/*
 * Flies planes and helicopters in the running game and checks take-off, gliding, landing, getting
 * free of obstacles, crashes, cameras and weapons. Start sets the player down, gives him a vehicle
 * by command and then puts that vehicle at rest at the wanted place. Tests with obstacles call it
 * first, build the terrain around the vehicle and then place the vehicle again, since time passes
 * meanwhile. Input goes through text commands, and the results are read from position, velocity,
 * health and the current screen.
 */
#include "combat/health.h"
#include "combat/weapons/weapon.h"
#include "common/scene/camera_handle.h"
#include "engine/graphics/window.h"
#include "engine/input/devices.h"
#include "player/player.h"
#include "screens/play/play.h"
#include "tests/worlds/play.h"
#include "vehicles/air/heli_controller.h"

namespace {
using engine::vec3;
using Play::Do;

/// Flies in the running game, high above the terrain.
struct Flight : Play::GameTest {
  // The vehicle is moved after the command, because the player may have fallen in the two seconds
  // before it. Its velocity is cleared so that each flight starts from rest.
  void Start(const char* path, vec3 position = {0, 60, 0}, float yaw = 0) {
    Player::get()->SetDown(position);
    Play::Pass(2);
    Do(engine::Join("drive ", path));
    vehicle = VehicleController::Driven();
    ASSERT_TRUE(vehicle);
    health = vehicle->Owner().Get<Health>();
    vehicle->Owner().SetPosition(position);
    vehicle->Owner().SetAngles({0, yaw, 0});
    vehicle->body().SetVelocity(vec3(0));
  }
  vec3 At() const { return vehicle->Owner().Position(); }
  vec3 Velocity() const { return vehicle->body().Velocity(); }

  engine::Ref<VehicleController> vehicle;
  engine::Ref<Health> health;
};

constexpr const char *Plane = "vehicles/Plane/Plane",
                     *Helicopter = "vehicles/Helicopter/Helicopter";

TEST_F(Flight, APlaneTakesOffInAnyDirection) {
  for (float yaw : {0.0f, 90.0f, 215.0f}) {
    SCOPED_TRACE(yaw);
    Start(Plane, {0, 80, 0}, yaw);
    // The plane gets a push of 10 units a second in its own direction, so the result doesn't
    // depend on the angle to the world's axes.
    vehicle->body().SetVelocity(vehicle->Owner().Forward() * 10.0f);
    const vec3 before = At();
    Do("hold LeftShift 3");
    EXPECT_GT(At().y, before.y - 3);
    EXPECT_GT(glm::dot(At() - before, vehicle->Owner().Forward()), 25);
    EXPECT_LT(glm::length(Velocity()), 25) << "the plane doesn't outrun the loading of chunks";
    Do("hold S+LeftShift 2");
    EXPECT_GT(Velocity().y, 3);
    vehicle->OnVehicleDestroy();
    Play::Pass(0.1);
  }
}

/// The pilot releases the key again and again.
TEST_F(Flight, APlaneStuckAtAWallFreesItself) {
  constexpr int Ground = 40, Wall = 12, Stone = 5;
  Start(Plane, {0, Ground + 3, 0});
  // This lays a floor at y = 40 and a wall from z = 12 on, and clears the seven layers above the
  // rest of the floor.
  for (int x = -14; x <= 14; ++x)
    for (int z = -14; z <= 14; ++z)
      for (int y = Ground; y < Ground + 8; ++y)
        Dunmarl::Engine::PositionToVoxelInfo(float(x), float(y), float(z))
            .SetVoxel(y == Ground || z >= Wall ? Stone : 0, true);
  Play::Pass(0.5);
  vehicle->Owner().SetPosition({0, Ground + 2, 0});
  vehicle->Owner().SetAngles(vec3(0));
  vehicle->body().SetVelocity(vec3(0));
  Do("hold LeftShift 2.5");
  const vec3 there = At();
  // The plane must really be stuck at the wall now, or the rest would prove nothing.
  ASSERT_NEAR(there.z, Wall - 2.5f, 1);
  // The greatest distance counts, since the plane may fly back to the wall after it has got free.
  float farthest = 0;
  for (int i = 0; i < 20; ++i) {
    Do("hold LeftShift 0.2");
    farthest = std::max(farthest, glm::distance(there, At()));
  }
  EXPECT_GT(farthest, 2);
}

/// Steps of one to three blocks lead out of the hollow, which is too small for a run-up.
TEST_F(Flight, APlaneGetsOutOfAHollow) {
  constexpr int Ground = 40, Deep = 9, Stone = 5;
  for (const int step : {1, 2, 3}) {
    SCOPED_TRACE(step);
    Start(Plane, {0, Ground + 20, 0});
    for (int x = -24; x <= 24; ++x)
      for (int z = -24; z <= 24; ++z) {
        // The square rings up to 6 are the flat bottom; beyond them each step is two cells wide.
        // With steps of 2 blocks, rings 7 and 8 are at 42 and ring 9 is at 44, as (3 + 1) / 2 * 2
        // = 4. The rim is never higher than Ground + 9.
        const int out = std::max(std::max(std::abs(x), std::abs(z)) - 6, 0);
        const int top = Ground + std::min((out + 1) / 2 * step, Deep);
        for (int y = Ground; y < Ground + 16; ++y)
          Dunmarl::Engine::PositionToVoxelInfo(float(x), float(y), float(z))
              .SetVoxel(y <= top ? Stone : 0, y == Ground + 15);
      }
    Play::Pass(0.5);
    vehicle->Owner().SetPosition({0, Ground + 2, 0});
    vehicle->Owner().SetAngles(vec3(0));
    vehicle->body().SetVelocity(vec3(0));
    Do("hold LeftShift 14");
    // The plane is out if it is well above the rim or has left the terrain that was built,
    // whichever comes first.
    EXPECT_TRUE(At().y > Ground + Deep + 2 || std::hypot(At().x, At().z) > 24) << At().y;
    EXPECT_EQ(health->hp(), health->maxHp) << "touching a ledge isn't a crash";
    vehicle->OnVehicleDestroy();
    Play::Pass(0.1);
  }
}

/// The ledge in front of the plane is low, but branches keep the plane from rising.
TEST_F(Flight, APlaneStuckBelowATreeFreesItself) {
  constexpr int Ground = 40, Ledge = 4, Stone = 5;
  Start(Plane, {0, Ground + 20, 0});
  for (int x = -14; x <= 14; ++x)
    for (int z = -24; z <= 14; ++z)
      for (int y = Ground; y < Ground + 16; ++y) {
        // The crown is a single layer two cells above the plane's place, and the ledge reaches up
        // to y = 42 in front of it. The way back towards negative z is open.
        const bool isCrown = y == Ground + 4 && std::abs(x) < 8 && std::abs(z) < 8;
        Dunmarl::Engine::PositionToVoxelInfo(float(x), float(y), float(z))
            .SetVoxel(y == Ground || isCrown || (z >= Ledge && y < Ground + 3) ? Stone : 0, true);
      }
  Play::Pass(0.5);
  vehicle->Owner().SetPosition({0, Ground + 2, 0});
  vehicle->Owner().SetAngles(vec3(0));
  vehicle->body().SetVelocity(vec3(0));
  const vec3 there = At();
  Do("hold LeftShift 12");
  EXPECT_GT(glm::distance(there, At()), 6);
}

TEST_F(Flight, APlaneWithoutThrustGlidesDown) {
  Start(Plane, {0, 90, 0});
  float fastest = 0;
  for (int i = 0; i < 15; ++i) {
    Play::Pass(0.2);
    // Falling is negative, so the minimum is the fastest descent in the three seconds.
    fastest = std::min(fastest, Velocity().y);
  }
  EXPECT_GT(fastest, -10);
  EXPECT_GT(glm::dot(Velocity(), vehicle->Owner().Forward()), 5) << "it glides";
  EXPECT_GT(vehicle->Owner().Up().y, 0.7f);
}

TEST_F(Flight, APlaneLeftInTheAirLandsUndamaged) {
  Start(Plane, {0, 45, 0});
  vehicle->StopUsing();
  Play::Pass(40);
  // The plane must still exist after forty seconds on its own, before its velocity and health are
  // read.
  ASSERT_TRUE(vehicle);
  EXPECT_LT(glm::length(Velocity()), 1);
  EXPECT_EQ(health->hp(), health->maxHp);
}

TEST_F(Flight, ACrashedPlaneOffersARespawnAndOtherwiseStaysDamaged) {
  Start(Plane);
  health->OnHit(health->maxHp);
  Play::Pass(0.5);
  EXPECT_EQ(Do("screen"), "States.AdForRespawnState");
  const float height = At().y;
  // The right button respawns the player in the same plane, repaired and higher up.
  Do("press rightButton");
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_EQ(VehicleController::Driven(), vehicle.Get());
  EXPECT_GT(At().y, height + 15);
  EXPECT_EQ(health->hp(), health->maxHp);

  health->OnHit(health->maxHp);
  Play::Pass(0.5);
  // The left button declines: the player is on foot, and the plane remains with some health left.
  Do("press leftButton");
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying());
  EXPECT_FALSE(VehicleController::Driven());
  ASSERT_TRUE(vehicle) << "the plane stays, to be repaired";
  EXPECT_GT(health->hp(), 0);

  health->OnHit(health->maxHp);  // a parked plane makes no offer
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying());
}

TEST_F(Flight, FlyingIntoAWallOffersOneRespawn) {
  constexpr int Y = 70, Wall = 14, Stone = 5;
  Start(Plane, {0, Y, 0});
  for (int x = -20; x <= 20; ++x)
    for (int y = Y - 8; y <= Y + 8; ++y) Play::Put(x, y, Wall, Stone);
  Play::Pass(0.3);
  // At 20 units a second, the three units to the wall take less than 0.15 seconds, so the crash
  // falls within the next half second.
  vehicle->Owner().SetPosition({0, Y, Wall - 3});
  vehicle->body().SetVelocity({0, 0, 20});
  Play::Pass(0.5);
  ASSERT_EQ(Do("screen"), "States.AdForRespawnState");
  Do("press rightButton");
  Play::Pass(0.5);
  EXPECT_TRUE(States::IsPlaying()) << "there is no second popup";
  EXPECT_GT(At().y, Y + 15);
}

TEST_F(Flight, TheChaseCameraKeepsItsDistanceAndEndsWithTheFlight) {
  Start(Helicopter);
  auto& heli = *vehicle->Owner().Get<HeliController>();
  Do("hold D 1.2");
  Play::Pass(2);
  const engine::Object& camera = CameraHandle::Main()->Owner();
  EXPECT_GT(heli.Owner().Forward().x, 0.9f);
  // In the helicopter's own space, a negative z is behind it. The camera must have followed the
  // turn and still be at its set distance.
  EXPECT_NEAR(heli.Owner().ToLocal(camera.Position()).z, -heli.desiredDistance, 0.3f);
  vehicle->StopUsing();
  Play::Pass(1);
  EXPECT_FALSE(engine::FindFirst<SmoothFollow2>());
  EXPECT_LT(glm::distance(camera.Position(), Player::get()->Eyes().Position()), 4);
}

/// The rotor changes the opacity of its disc in every frame, even while the disc is red.
TEST_F(Flight, AHelicopterIsRedOnlyForAMomentAfterAHit) {
  Start(Helicopter);
  Play::Pass(2);
  const auto& disc = *vehicle->Owner().Find("disc")->Get<engine::Model>();
  // This is a copy, so it keeps the colour from before the hit while the material changes.
  const engine::Color before = disc.MaterialOf(0).color;
  health->OnHit(1);
  Play::Pass(0.05);
  EXPECT_LT(disc.MaterialOf(0).color.g, before.g - 0.1f);
  Play::Pass(1);
  // The values must be exactly equal: a colour that drifted a little with each hit would fail
  // here.
  EXPECT_EQ(disc.MaterialOf(0).color.g, before.g);
}

TEST_F(Flight, AHelicopterTurnsItsModelToATouchedPoint) {
  Start(Helicopter, {0, 30, 0});
  Play::Pass(1);
  const engine::Object& model = *vehicle->Owner().Get<HeliController>()->model;
  const engine::vec2 screen(engine::Window::Width(), engine::Window::Height());
  // The point is right of the middle of the screen, so the model should turn towards positive x.
  // Once the finger is lifted, it turns back to face along z.
  engine::Devices::Touch(1, screen * engine::vec2(0.7f, 0.15f));
  Play::Pass(1.5);
  EXPECT_GT(model.Forward().x, 0.2f);
  engine::Devices::Lift(1);
  Play::Pass(3);
  EXPECT_GT(model.Forward().z, 0.99f);
}

TEST_F(Flight, AHeliWeaponFiresAgainAfterItsCooldown) {
  const auto gun = engine::Template::FromText("<object> <HeliWeapon cooldown='2'/> </object>", "");
  Weapon& weapon = *engine::Instantiate(*gun).Get<Weapon>();
  for (int shot = 0; shot < 2; ++shot) {
    weapon.OnPress();
    Play::Pass(1);
    // This press comes halfway through the cooldown of 2 seconds and must not start it again, so
    // ready is still near 1 / 2. After 1.2 more seconds the cooldown is over, and the second round
    // can fire.
    weapon.OnPress();
    EXPECT_NEAR(weapon.ammo().ready, 0.5f, 0.1f);
    Play::Pass(1.2);
  }
}

TEST_F(Flight, AHelicopterRisesWhileItIsPushedAgainstAWall) {
  constexpr int Wall = 5, Stone = 5;
  Start(Helicopter);
  for (int x = -4; x <= 4; ++x)
    for (int y = 54; y <= 90; ++y) Play::Put(x, y, Wall, Stone);
  Play::Pass(0.3);
  Do("hold W 2");
  const float height = At().y;
  // The helicopter is pressed against the wall, so the climb below is measured in contact with it.
  ASSERT_NEAR(At().z, Wall - 1.7f, 0.3f);
  Do("hold W+Space 3");
  EXPECT_GT(At().y, height + 9);
}

TEST_F(Flight, AHelicopterHoversFliesAndLandsSoftly) {
  Start(Helicopter);
  const float height = At().y;
  Play::Pass(3);
  EXPECT_NEAR(At().y, height, 0.5f);
  Do("hold Space 2");
  EXPECT_GT(At().y, height + 6);
  const vec3 before = At();
  Do("hold W 2");
  EXPECT_GT(glm::distance(before, At()), 10);
  // The helicopter is left without a pilot in the air and has thirty seconds to come down by
  // itself, without damage.
  vehicle->StopUsing();
  Play::Pass(30);
  ASSERT_TRUE(vehicle);
  EXPECT_LT(glm::length(Velocity()), 1);
  EXPECT_LT(At().y, height);
  EXPECT_EQ(health->hp(), health->maxHp);
}
}  // namespace
